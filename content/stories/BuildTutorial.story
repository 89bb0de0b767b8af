== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: Next, the campus. It earns something for you, even while you sleep. #press @tcb01
> CONTINUE_BY_BUTTON Campus
> WAIT_FOR_VIEWTYPE CampusView ContinueOnTimeout=6
> NAVIGATE Campus
> LOOK_AT LanternHall
> BUILDING_BUILT_CHECK name=PillowFort JumpIfComplete=Stands
Wes: There's room for a house here. #press @tcb02
> CONTINUE_BY_BUTTON Build parent=Ways
> WAIT_FOR_VIEWTYPE CampusBuildView ContinueOnTimeout=4
Wes: A pillow fort. The pillows come from whoever is missing them. #press @tcb03
> CONTINUE_BY_BUTTON Build interactable=true
> WAIT_FOR_VIEWTYPE CampusView ContinueOnTimeout=6
-> Stands
== Stands
> NAVIGATE Campus
> LOOK_AT PillowFort
Wes: It stands. Whoever lies down in it has ideas. We call that inspiration. @tcb04
> SAVE BuildDone
