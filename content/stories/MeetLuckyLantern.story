== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
> TUT_ACTOR Wes
Wes: One of the lamps has begun to turn by itself. Once a night it does so for nothing. @me03
Wes: I'll hang it on the right, with everything else that is special. @me04
