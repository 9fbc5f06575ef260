#include "app/MapOriginals.h"

namespace App {

namespace Assets = Engine::Assets;
using Engine::Template;

namespace {

bool isAt(const std::shared_ptr<const Template>& map, const std::string& address) {
  return map && map->address == address;
}

std::string addressOf(const std::string& name) { return "Maps/" + name; }

}  // namespace

void MapOriginals::Prepare(const std::string& name) {
  _wanted = addressOf(name);
  if (_read.empty() && !isAt(_next, _wanted) && !isAt(_played, _wanted)) ReadNext();
}

Engine::Task<> MapOriginals::ReadNext() {
  while (_read != _wanted) {
    _read = _wanted;
    try {
      const Engine::Task<Map> reading = Assets::loadAsync<Template>(_read);
      _next = co_await reading;
    } catch (const std::exception&) {  // which the run will tell, if it begins there
    }
    Assets::forget<Template>(_read);  // the catalogue would keep it
  }
  _read.clear();
}

const Engine::SceneObject& MapOriginals::Play(const std::string& name) {
  const std::string address = addressOf(name);
  if (!isAt(_played, address)) {
    _played = isAt(_next, address) ? _next : Assets::load<Template>(address);
    if (_read != address) Assets::forget<Template>(address);
  }
  _next = nullptr;
  return _played->GetOriginal();
}

}  // namespace App
