== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: There's a free plot, and you can pay for something. It has begun to collect umbrellas. #press @tcn04
> CONTINUE_BY_BUTTON Build parent=Ways
> WAIT_FOR_VIEWTYPE CampusBuildView ContinueOnTimeout=4
Wes: What you can pay for stands at the top. Choose as you like. @tcn05
