== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Odo
Odo: Your rank went up, so somebody left you a present on the stairs! It's under Specials. Punctual! @me05
