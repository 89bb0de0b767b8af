== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: Once more. This button offers the cheapest one. Later you can hold this button, and it goes on by itself. #press @tc301
> CONTINUE_BY_BUTTON Upgrade interactable=true
> WAIT 1       // to see what it has brought
> SAVE Upgrade3Done
