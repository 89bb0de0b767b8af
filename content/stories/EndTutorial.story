== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: That's all I know. The rest you find by being late for it. @te01
Wes: A few floors up, the next chapter opens. If you don't know what to do, look at your tasks. @te02
> SAVE EndDone
> RELOGIN
