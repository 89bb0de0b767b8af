== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> BUILDING_BUILT_CHECK name=BrassFountain JumpIfComplete=Stands
Wes: There's still a free plot. It has begun to collect umbrellas. Build once more. #press @tcn01
> CONTINUE_BY_BUTTON Build parent=Ways
> WAIT_FOR_VIEWTYPE CampusBuildView ContinueOnTimeout=4
Wes: Everything you can pay for is at the top. #press @tcn02
> CONTINUE_BY_BUTTON Build interactable=true
> WAIT_FOR_VIEWTYPE CampusView ContinueOnTimeout=6
-> Stands
== Stands
> SAVE BuildAnotherDone
