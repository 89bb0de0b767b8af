== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: A room with nobody in it is a cupboard. Let's see who is free. #press @tcp01
> CONTINUE_BY_BUTTON Rooms
> WAIT_FOR_VIEWTYPE CampusBuildingUpgradeView ContinueOnTimeout=4
Wes: This one seats the whole campus at once. It rests while everybody sits well. Press it whenever somebody new comes. #press @tcp02
> CONTINUE_BY_BUTTON SeatThem
Wes: All seated. Next, the tower. Back this way. #press @tcp03
> CONTINUE_BY_BUTTON Back
> SAVE PlaceAnotherDone
