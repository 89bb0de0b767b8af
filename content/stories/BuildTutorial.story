== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> LOOK_AT LanternHall
> BUILDING_BUILT_CHECK name=PillowFort JumpIfComplete=Stands
Wes: The campus. It earns something for you, even while you sleep. There's room for one more house. #press @tcb05
> CONTINUE_BY_BUTTON Build parent=Ways
> WAIT_FOR_VIEWTYPE CampusBuildView ContinueOnTimeout=4
Wes: A pillow fort. The pillows come from whoever is missing them. #press @tcb03
> CONTINUE_BY_BUTTON Build interactable=true
> WAIT_FOR_VIEWTYPE CampusView ContinueOnTimeout=6
-> Stands
== Stands
> SAVE BuildDone
