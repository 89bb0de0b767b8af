== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Nor
Nor: The fountain under Specials takes moonstones, and gives things back for them. I counted four times. I don't like it. @me15
