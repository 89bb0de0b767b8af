== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Ned
Ned: ...and that's why it's late! The bell, I mean. It answers wishes, a week behind. One ring a night is free, @me12
