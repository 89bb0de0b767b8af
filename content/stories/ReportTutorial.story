== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Inspiration doesn't keep. Somebody has to write it down. #press @tcr01
> CONTINUE_BY_BUTTON Reports
> WAIT_FOR_VIEWTYPE CampusReportsListView ContinueOnTimeout=4
Wes: A report makes every classroom earn more. Nobody knows why. #press @tcr02
> CONTINUE_BY_BUTTON Write parent=Next interactable=true
Wes: Filed. A cat takes it to the post. Back this way. #press @tcr03
> CONTINUE_BY_BUTTON Back
