== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Per
Per: From tonight there are tasks for the whole week, beside those of the night. Rule 88: a week has seven nights. @me08
