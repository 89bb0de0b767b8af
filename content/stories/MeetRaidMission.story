== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Dre
Dre: Watch report. Very large guests, two hours a night. It takes three to calm one. Your house knows the way. @me09
Dre: Whoever helps gets a present. Look under Specials. Eat first. @me10
