== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Forty-nine floors. Percival has allowed a second chair in every classroom. It took him a form. @two01
Wes: So two can teach side by side now. Or three. Let's look. #press @two02
> CONTINUE_BY_BUTTON Rooms interactable=true
> WAIT_FOR_VIEWTYPE CampusBuildingUpgradeView ContinueOnTimeout=4
Wes: This seats everybody where they're worth most. It never asks who likes whom. #press @two03
> CONTINUE_BY_BUTTON SeatThem interactable=true
Wes: There. I'd better bring more lamps. @two04
> SAVE_CAMPUS SecondWorkerDone
-> End
== End
