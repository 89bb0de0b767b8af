== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> LOCK_RECOMMENDED_BUTTON true
> BUILDING_LEVEL_CHECK name=LanternHall level=9 JumpIfComplete=Grown
> RESET_LEVEL_UP_CLICK_COUNT
Wes: Once more. A press raises this building. Later, hold the button to raise the cheapest. #press @tc301
> LOCK_RECOMMENDED_BUTTON false
> CONTINUE_BY_BUTTON Upgrade interactable=true
-> Grown
== Grown
> LOCK_RECOMMENDED_BUTTON false
Wes: Good. Letting go is the part that takes practice. @tc302
> SAVE Upgrade3Done
