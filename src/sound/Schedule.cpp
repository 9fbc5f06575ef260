#include "sound/Schedule.h"

#include "sound/PlaySoundClipSystem.h"

namespace sound {

void playClips(Norvec::SystemList& step) { step.Add<Systems::PlaySoundClipSystem>(); }

}  // namespace sound
