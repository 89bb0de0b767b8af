== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> DISABLE_CAMERA_MOVEMENT
> SET_TARGET target=LanternHall zoom=1.6
Wes: You can also knock. Touch the hall. #press @tc201
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE CampusClassroomView ContinueOnTimeout=20
> INTERACTABLE true
> CLEAR_TARGET
> ENABLE_CAMERA_MOVEMENT
Wes: Whoever sits here earns more for the room. Let's fill the chairs. #press @tc202
> CONTINUE_BY_BUTTON SeatThem
Wes: They would have sat there anyway. Now there is a list. Back this way. #press @tc203
> CONTINUE_BY_BUTTON Back
> SAVE Upgrade2Done
