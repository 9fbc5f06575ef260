#include "app/StartFailure.h"

#include <gtest/gtest.h>

#include <fstream>

#include "Program.h"
#include "engine/Log.h"
#include "engine/device/Devices.h"
#include "engine/scene/Content.h"

namespace App {
namespace {

TEST(StartFailure, NamesTheBrokenFileAndTriesAgain) {
  namespace fs = std::filesystem;
  const fs::path folder = fs::temp_directory_path() / fmt::format("quib-broken-{}", getpid());
  fs::copy("content", folder, fs::copy_options::recursive);
  const fs::path broken = folder / "Settings/Units/Universal.json";
  std::ofstream(broken) << "{ \"_blinkOnHit\": 3 }";
  const auto readAnew = [](const fs::path& root) {
    DataAccess::AssetContainers::ContainerManager::Instance().Release();  // other tests may have loaded everything
    Engine::Content::setRoot(root);
    Engine::Assets::forget();
  };
  readAnew(folder);
  {
    Engine::LogCapture log;
    Program program;
    EXPECT_FALSE(Engine::Scenes::find("Game"));
    const auto* failure = Engine::Scenes::findComponent<StartFailure>();
    EXPECT_TRUE(failure);
    if (failure) {
      EXPECT_EQ(failure->GetObject().Find("mistake")->GetComponent<Engine::Text>()->GetText(),
                "Settings/Units/Universal.json: _blinkOnHit: true or false is expected");
    }

    fs::copy_file("content/Settings/Units/Universal.json", broken, fs::copy_options::overwrite_existing);
    Engine::Devices::press(Engine::Key::Enter);
    program.Step(0.5f);
    EXPECT_TRUE(Engine::Scenes::find("Game"));
  }
  Engine::Devices::reset();
  readAnew("content");
  fs::remove_all(folder);
}

}  // namespace
}  // namespace App
