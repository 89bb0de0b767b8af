== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> LOOK_AT LanternHall
> POINT_AT LanternHall
Wes: Lantern Hall earns funds. With more lanterns it earns more. #press @tcu01
> STOP_POINT_AT
> CONTINUE_BY_BUTTON Upgrade interactable=true
Wes: Warmer already. The next one costs a little more. @tcu02
> SAVE UpgradeDone
