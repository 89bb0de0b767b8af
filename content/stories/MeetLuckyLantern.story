== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf LuckyLanternNameButton
> TUT_ACTOR Wes
Wes: One lantern turns, and presents fall out. Once a night it does so for nothing. @me03
Wes: I'll hang it on the right, with everything else that is special. @me04
