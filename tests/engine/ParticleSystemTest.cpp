#include "engine/draw/ParticleSystem.h"

#include <gtest/gtest.h>

#include "engine/loop/Loop.h"

namespace Engine {
namespace {

TEST(ParticleSystem, ComeByRateAndBurstAndLiveOnAfterAStop) {
  Loop loop(Loop::Pace::Driven);
  auto& particles = CreateObject("sparks").AddComponent<ParticleSystem>();
  particles.rate = 30;
  particles.burst = 5;
  particles.lifetime = {0.5f, 0.5f};
  particles.Simulate(0.25f);
  EXPECT_EQ(particles.GetCount(), 12u);
  particles.Stop();
  for (int frame = 0; frame < 6; ++frame) loop.Step();
  EXPECT_EQ(particles.GetCount(), 12u);
  for (int frame = 0; frame < 30; ++frame) loop.Step();
  EXPECT_EQ(particles.GetCount(), 0u);

  particles.Play();
  particles.GetObject().SetActive(false);
  EXPECT_EQ(particles.GetCount(), 0u);
  particles.GetObject().SetActive(true);
  EXPECT_EQ(particles.GetCount(), 5u) << "it begins anew";
}

TEST(ParticleSystem, TellsWhatItsParticlesTouch) {
  Loop loop(Loop::Pace::Driven);
  auto& particles = CreateObject("aura").AddComponent<ParticleSystem>();
  particles.speed = {0, 0};
  particles.burst = 1;
  particles.rate = 0;
  particles.Simulate(0);
  std::vector<SphereCollider*> balls;
  for (const float x : {50.f, 3.f, 2.f}) {
    balls.push_back(&CreateObject("ball").AddComponent<SphereCollider>());
    balls.back()->SetRadius(1);
    balls.back()->GetTransform().SetPosition({x, 0, 0});
    particles.SetTrigger(particles.GetTriggerCount(), *balls.back());
  }
  particles.triggerRadius = 2;
  std::vector<const Collider*> touched;
  const Subscription triggered = particles.Triggered.Subscribe([&] {
    for (const ParticleSystem::Contact& contact : particles.GetContacts()) {
      touched.push_back(contact.collider.Get());
      particles.RemoveTrigger(*contact.collider);
    }
  });
  for (int frame = 0; frame < 10; ++frame) loop.Step();
  EXPECT_EQ(touched, (std::vector<const Collider*>{balls[1], balls[2]}));
  EXPECT_EQ(particles.GetTriggerCount(), 1u);
  Destroy(balls[0]->GetObject());
  for (int frame = 0; frame < 10; ++frame) loop.Step();
  EXPECT_EQ(touched.size(), 2u);
}

}  // namespace
}  // namespace Engine
