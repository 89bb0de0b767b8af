== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: A room with nobody in it is a cupboard. Let's see who sits where. #press @tcp01
> CONTINUE_BY_BUTTON Rooms
> WAIT_FOR_VIEWTYPE CampusBuildingUpgradeView ContinueOnTimeout=4
Wes: The large button seats the whole campus at once. Press it whenever somebody new comes. @tcp04
> SAVE PlaceAnotherDone
