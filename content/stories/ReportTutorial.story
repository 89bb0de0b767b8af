== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Ideas don't keep. Somebody has to write them down. #press @tcr01
> CONTINUE_BY_BUTTON Reports
> WAIT_FOR_VIEWTYPE CampusReportsListView ContinueOnTimeout=4
Wes: A report on a room makes the room better. Nobody knows why. There is a report on it. #press @tcr02
> CONTINUE_BY_BUTTON Write parent=Next interactable=true
Wes: Filed. A cat takes it to the post. Back this way. #press @tcr03
> CONTINUE_BY_BUTTON Back
> SAVE ReportDone
