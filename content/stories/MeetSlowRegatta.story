== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Story
> TUT_ACTOR Max
Max: There's a regatta this week! It has a story of its own, and it's under Stories! @me01
Max: See the boot at the top? Boots pay for its fights. They grow back while you sleep. Mine didn't! @me02
