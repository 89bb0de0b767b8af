== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: That's all I know. The rest you find by being late for it. @te01
Wes: If you get lost, follow the lamps. They're numbered. @te02
> SAVE EndDone
> RELOGIN
