== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Ver
Ver: The night market is open! It takes gold, and it stays up longer than you! See Specials! @me11
