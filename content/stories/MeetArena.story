== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Arena
> TUT_ACTOR Roy
Roy: The arena is open to you, on the right. Five challenges a night. One folds one's coat first. @me18
