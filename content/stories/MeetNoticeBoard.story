== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Wil
Wil: Whatever else is on this month hangs on one board now! I have read all of it, and told nobody. Nearly nobody! @me16
