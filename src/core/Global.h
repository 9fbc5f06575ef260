/*
 * Declares only constants and enumerations, so it holds no state that changes. ENUM makes a type
 * whose members are known by name, which EnumUtils uses to read and write them, and FLAGS follows
 * those whose values can be joined bit by bit. The using directives at the end let other code
 * write Global::UnitType for Global::Units::UnitType, while the types of Input and UI keep their
 * prefix.
 */
#pragma once
// The vocabulary that everything shares: enumerations of the game's concepts and constants. Numbers of members are kept
// for good, since saves and content hold them; their names are part of the content.

#include "engine/Enum.h"

namespace Global {

namespace Const {

inline constexpr float ZStretch = 1.414214f;  // of the ground's y axis under the tilted camera
// Derived from ZStretch so that the two undo each other: a y of 10 is stretched to about 14.14,
// and 14.14 times 0.7071 is 10 again.
inline constexpr float UnZStretch = 1 / ZStretch;
inline constexpr float MAX_ENEMY_RADIUS = 20;

}  // namespace Const

namespace Worlds {

inline constexpr int GAME = 0;
inline constexpr int INPUT = 1;
inline constexpr int ROOT = 2;
// Has to stay one above the highest index: a fourth world would take 3 and raise this to 4.
inline constexpr int NUMBER_OF_WORLDS = 3;

}  // namespace Worlds

namespace Layers {

// These are plain pointers to text, so == between two of them compares addresses; wrap one in
// std::string_view to compare the letters.
inline constexpr const char* UNITS = "Units";
inline constexpr const char* DROP = "Drop";
inline constexpr const char* UI = "UI";

}  // namespace Layers

namespace Scenes {

inline constexpr const char* GAME = "Game";

}  // namespace Scenes

namespace Symbols {

inline constexpr const char* INFINITE = "∞";

}  // namespace Symbols

// clang-format off

ENUM(CloseSessionFlags, None = 0, BossDied = 1, UIReady = 2, Done = 3)
FLAGS(CloseSessionFlags)
ENUM(DamageType, None = 0, Direct = 2, Physical = 4, Magical = 8, Heal = 16)
FLAGS(DamageType)
ENUM(DBPlatformType, Both, Strong, Weak)
ENUM(DiscountType, None, ShopUpgrade)
ENUM(FinalScenesKind, None = 0, Intro = 1000, ThirdPhase = 2000, FourthPhase = 3000, FifthPhase = 4000, Outro = 5000)
ENUM(InteractionStep, Started, Interacted, Finished)
ENUM(LeaderboardType, Top, AroundUser, Friends)
ENUM(LevelType, None, Default, Survival)
ENUM(LifecycleState, Focused, Overlayed, Suspended)
ENUM(NavigationDirection, None = 0, Up = 1, Down = 2, Left = 4, Right = 8, Next = 16, Prev = 32)
FLAGS(NavigationDirection)
ENUM(NavigationZone, None = 0, Zone1 = 1, Zone2 = 2, Zone3 = 4)
FLAGS(NavigationZone)
ENUM(PlatformType, NoPlatform = 1, Steam = 2, EGS = 4, Switch = 8, XboxOne = 16, XboxSeries = 32, PS4 = 64, PS5 = 128,
     Android = 256, iOS = 512, PC = 6, Console = 248, Mobile = 768)
FLAGS(PlatformType)
ENUM(StatusBehaviour, None, Sum, Refresh, Spawn)
ENUM(TutorialKind, Undefined = 0, Fighting = 100, LevelUp = 200, ShopInterface = 250, AbilitiesUpgrades = 300,
     AbilitiesSell = 400, Rewards = 500, Deckbuilder = 600)
ENUM(UnitMoveType, None = 0, Ground = 65536, Flying = 131072, Any = 196608)
FLAGS(UnitMoveType)

namespace Input {

// Each device has a bit of its own, and AnyGamepad joins those of the gamepads: 4 + 8 + 16 + 32 +
// 64 + 128 = 252. A new gamepad needs the next bit, 256, and a place in that sum.
// EnumExtensions::HasPointer compares with KeyboardMouse | Touch = 3, so it depends on these two
// having the lowest bits; whatever includes a gamepad is at least 4.
ENUM(Device, None = 0, KeyboardMouse = 1, Touch = 2, GenericGamepad = 4, XBOX = 8, Switch = 16, PS = 32, PS5 = 64,
     SteamDeck = 128, AnyGamepad = 252)
FLAGS(Device)

}  // namespace Input

namespace Pickups {

// Members without a number count up from 0, here to 10 for FreeSkills. One put in the middle would
// shift those after it, so new ones go to the end.
ENUM(PickupType, Undefined, Health, HighSpeed, Shield, Explosive, Shop, Coins, Flower, Phone, Treasure, FreeSkills)

}  // namespace Pickups

namespace Projectiles {

ENUM(TrajectoryType, None, Polygon)

}  // namespace Projectiles

namespace Skills {

// A SkillType can carry several tags, and the next free bit is 8388608. Any is -1, which has every
// bit set, so a test for a single tag succeeds on it. HandlerType has no member for 0, so a zeroed
// value has no name, while a zeroed TriggerType is Start.
ENUM(TriggerType, Start, Event, End)
ENUM(HandlerType, Damage = 1, ModifyStat = 2)
ENUM(PreparationType, Ray, Effect)
ENUM(SkillType, None = 0, Shot = 1, Linear = 2, Targeted = 4, Ice = 8, Fire = 16, Aoe = 32, Summon = 64,
     Knockback = 128, Passive = 256, Curse = 512, Evolution = 1024, Meta = 2048, Darkness = 4096, Food = 8192,
     Satelite = 16384, Chaos = 32768, Shotgun = 65536, Pierce = 131072, Money = 262144, Boomerang = 524288,
     Electric = 1048576, Random = 2097152, Melee = 4194304, Any = -1)
FLAGS(SkillType)
ENUM(Stat, None, Armor, Health, DropChance, Money, Experience, IncomeDamage, Speed, AttackSpeed, Damage, MaxHealth)

}  // namespace Skills

namespace Sound {

ENUM(SoundClipInterruptMode, None, Interrupt, FadeOut)

}  // namespace Sound

namespace Spawning {

// None is 0 in both, so a zeroed value chooses no locator and no timing.
ENUM(LocatorType, None, RandomRadius, Wall, Circle, SpawnPoints, MapSpawnPoints)
ENUM(TimingType, None, ExactTime, Interval)

}  // namespace Spawning

namespace UI {

// ConsoleStatsTracker::On acts on the four toggles; the Update commands match no counter there and
// pass without effect. InteractableBits can be joined, with 64 as the next free bit. In
// SelectionState, Highlighted to Disabled count on from Normal as 1 to 4, and Uninitialized lies
// apart at 999.
ENUM(TrackerCommand, ToggleVisibility, ToggleRenderedUnitsCounter, ToggleDeadUnitsCounter, ToggleActiveUnitsCounter,
     UpdateRenderedUnitsCounter, UpdateDeadUnitsCounter, UpdateAllUnitsCounter, UpdateActiveUnitsCounter)
ENUM(CursorType, None, Crosshair, Default, Pointer)
ENUM(InteractableBits, None = 0, UI = 1, Gameplay = 2, Gameplay2 = 4, Pause = 8, Self = 16, Tutorial = 32)
FLAGS(InteractableBits)
ENUM(MarkerArrowColor, Blue, Green, Grey, Orange, Pink, Magenta)
ENUM(RelativePosition, Default, Top, Bottom, TopLeft, BottomLeft, TopRight, Right, BottomRight, Left)
ENUM(SelectionState, Normal = 0, Highlighted, Pressed, Selected, Disabled, Uninitialized = 999)
ENUM(SkillCardLocation, Panel, Deck, Reward, Overlay, Shop, FreeSkills)
ENUM(TooltipType, None, Simple, TitleAndDescription, PlayerSkill, SkillCard, OnlyTags, AutoAim, SecretPanelCard)

}  // namespace UI

namespace Units {

// UnitType is a set of flags: Boss with SpawnAlways is 4 + 8 = 12, which no longer equals Boss, so
// test the bit to find it. Names of UnitClass also become picture names in GetAvatarName, so
// renaming a class asks for a picture of another name.
ENUM(UnitAnimation, None, Idle, Run, Attack, Cast, TakeDamage, Death, Prepare)
ENUM(UnitShadow, None, S, S2, MS, M, L, XL)
ENUM(UnitType, None = 0, Player = 1, Regular = 2, Boss = 4, SpawnAlways = 8)
FLAGS(UnitType)
// The classes of units. The missing numbers belonged to classes that are gone. Old saves may still hold them, so new
// classes take higher ones.
ENUM(UnitClass, FridgeMan = 9, Ostrich = 14, SpiderSummoner = 16, Tank = 18, Zombie = 19, Novice = 20,
     QuibAbsorber = 21, BeeStinger = 22, Mushroom = 25, Orb = 26, PoringSmall = 28, Tomato = 30, Specter = 36,
     BurningMage = 38, CatBot = 45, DeathKnight = 47, Mower = 56, Scorpotaur = 61, SpiderSummon = 66, SwoopBird = 67,
     Watcher = 68, HereticTower = 70, Vakar = 71, Vakar2 = 72, VakarLying = 74, BigGuy = 75, Universal = 99999)

}  // namespace Units

namespace Visuals {

ENUM(GradientTex, None, Default, Haste, Shield, GetHit, Slow)
ENUM(StatusIconKind, Undefined, Shield, SpeedUp)

}  // namespace Visuals

// What the player can do; the numbers are those of the input map.
namespace InputActionIds {

enum : int {
  MoveHorizontal = 0, MoveVertical, LookHorizontal, LookVertical, Save, Load, PauseOrResume, Restart, AddTokens,
  NewLevel, Escape, WinGame, NavigateUpZone1, NavigateDownZone1, NavigateLeftZone1, NavigateRightZone1,
  // Starts again at 18: NavigateRightZone1 is 15, and 16 and 17 are left out. Without the explicit
  // number, everything from here on would move down by two.
  InteractUp = 18, InteractDown, InteractLeft, InteractRight, InteractNext, InteractPrevious, Interact, Cancel,
  CustomInteract1, CustomInteract2, Option1, Option2, GameMenu, NavigateUpZone2, NavigateDownZone2, NavigateLeftZone2,
  NavigateRightZone2, NavigateUpZone3, NavigateDownZone3, NavigateLeftZone3, NavigateRightZone3, InteractLeft2,
  // InteractDown3 comes to 47. New actions go after it, so that the numbers before it still agree
  // with the input map.
  InteractRight2, InteractLeft3, InteractRight3, AutoAim, InteractUp2, InteractDown2, InteractUp3, InteractDown3
};

}  // namespace InputActionIds

// The colours of the interface, by what they are for.
ENUM(ColorEntry, Tokens, Quality1, Quality2, Quality3, Quality4, Quality5, HP, Level, reroll_active, reroll_hover,
     reroll_disabled, lock_active, lock_hover, lock_disabled, absorb_active, absorb_hover, absorb_disabled,
     item_info_btn_pressed, SkillTitle, SkillDescription, SkillTag, upgrade_active, upgrade_pressed, text_active,
     text_hover, text_pressed, text_disabled, text_alert_hover, button_text_pressed, text_accent, tab_text_active,
     tab_text_hover, tab_text_pressed, tab_text_disabled, _, txt_count_dna_full, txt_count_dna_empty,
     txt_count_dna_lock, txt_btn_mm_active, txt_btn_mm_hover, txt_btn_mm_pressed, txt_btn_mm_disabled,
     txt_btn_steam_active, txt_btn_steam_hover, txt_btn_steam_pressed, txt_btn_steam_disabled, txt_label_basic,
     txt_screen_header, txt_switcher_active, txt_switcher_disabled, txt_preset_desc_active, txt_preset_desc_disabled,
     txt_preset_desc_parameter1, txt_btn_resume_active, txt_btn_resume_hover, txt_btn_resume_pressed,
     txt_btn_resume_disabled, txt_pup_upgrade_header, txt_pup_upgrade_name, txt_pup_upgrade_desc_active,
     txt_pup_upgrade_desc_disabled, txt_pup_upgrade_desc_parameter1_active, txt_pup_upgrade_desc_parameter1_disable,
     txt_btn_discard_active, txt_btn_discard_hover, txt_btn_discard_pressed, txt_btn_discard_disabled,
     txt_btn_upgrade_active, txt_btn_upgrade_hover, txt_btn_upgrade_pressed, txt_btn_upgrade_disabled,
     txt_finpup_header, txt_finpup_body, txt_finpup_btn_active, txt_finpup_btn_hover, txt_finpup_btn_pressed,
     txt_finpup_btn_disabled, txt_finpup_steambtn_active, txt_finpup_steambtn_hover, txt_finpup_steambtn_pressed,
     txt_finpup_steambtn_disabled, txt_timer_countdown, txt_timer_blink_1_3, txt_timer_blink_2, txt_timer_bossname)

// clang-format on

// Short names for all of them, but for those that live beside a twin of the same name elsewhere.
using namespace Pickups;
using namespace Projectiles;
using namespace Skills;
using namespace Sound;
using namespace Spawning;
using namespace Units;
using namespace Visuals;

}  // namespace Global
