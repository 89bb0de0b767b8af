== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> DISABLE_CAMERA_MOVEMENT
> SET_TARGET target=LanternHall zoom=1.6
> STOP_POINT_AT
Wes: Let's look inside. Knock at the hall. #press @tc201
> CONTINUE_BY_BUTTON Touch
> WAIT_FOR_VIEWTYPE CampusClassroomView ContinueOnTimeout=6
> CLEAR_TARGET
> ENABLE_CAMERA_MOVEMENT
> BUILDING_CHARACTERS_COUNT_CHECK name=LanternHall count=0 JumpIfComplete=Seated
Wes: Whoever sits here earns more for the hall. This finds them a chair. #press @tc202
> CONTINUE_BY_BUTTON SeatThem
> WAIT 1       // to see who sits where
-> Seated
== Seated
> SAVE Upgrade2Done
