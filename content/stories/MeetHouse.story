== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf More
> TUT_ACTOR Wes
Wes: A house has opened its door to you. It's behind More, at House. I've carried your lamp over. @me40
