== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> LOOK_AT LanternHall
Wes: The campus. People come here to be left in peace, together. @tcb01
> BUILDING_BUILT_CHECK name=PillowFort JumpIfComplete=Stands
Wes: There's room for more. The plans are under Build. #press @tcb02
> CONTINUE_BY_BUTTON Build parent=Ways
> WAIT_FOR_VIEWTYPE CampusBuildView ContinueOnTimeout=4
Wes: A pillow fort. The pillows come from whoever is missing them. #press @tcb03
> CONTINUE_BY_BUTTON Build interactable=true
> WAIT_FOR_VIEWTYPE CampusView ContinueOnTimeout=6
-> Stands
== Stands
> NAVIGATE Campus
> LOOK_AT PillowFort
Wes: It stands. Ideas come to people who lie down. @tcb04
> SAVE BuildDone
