== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Fin
Fin: There's a stall that takes flowers instead of gold. Only borrowed ones. I asked each of them. @me13
Fin: You get them at the night market. They say hello. @me14
