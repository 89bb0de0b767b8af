== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf Specials
> TUT_ACTOR Cas
Cas: If you invite by moonlight, I come more often. I've said so twice. The cat said it once. @me17
