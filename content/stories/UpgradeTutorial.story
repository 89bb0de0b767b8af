== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> LOOK_AT LanternHall
> POINT_AT LanternHall
Wes: Lantern Hall earns funds. With more lanterns it earns more. #press @tcu01
> STOP_POINT_AT
> CONTINUE_BY_BUTTON Upgrade interactable=true
> WAIT 1       // to see what it has brought
> SAVE UpgradeDone
