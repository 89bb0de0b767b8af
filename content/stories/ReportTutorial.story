== Start
: Preset TutorialPreset
> NAVIGATE Campus
> BUILDING_BUILT_CHECK name=PillowFort JumpIfComplete=Stands      // whoever has skipped the building has no fort
-> Written
== Stands
> TUT_ACTOR Wes
> LOOK_AT PillowFort
Wes: Whoever lies down in it has ideas. Somebody has to write them down. #press @tcr04
> CONTINUE_BY_BUTTON Reports
> WAIT_FOR_VIEWTYPE CampusReportsListView ContinueOnTimeout=4
Wes: A report makes every classroom earn more. Nobody knows why. #press @tcr02
> CONTINUE_BY_BUTTON Write parent=Next interactable=true
> WAIT 1       // to see what it has brought
-> Written
== Written
> SAVE ReportDone
