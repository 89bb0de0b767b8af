== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: That's all I know. The rest you find by being late for it. @te01
Wes: If you don't know what comes next, look at your tasks. Or follow the lamps. @te02
> SAVE EndDone
> RELOGIN
