== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
> DISPLAY_OFFSET_Y 400
> LOOK_AT LanternHall
> POINT_AT LanternHall
Wes: Lantern Hall has forty hooks and eleven lanterns. Funds buy more. #press @tcu01
> STOP_POINT_AT
> CONTINUE_BY_BUTTON Upgrade interactable=true
Wes: Warmer already. This button always knows which room needs it most. @tcu02
> SAVE UpgradeDone
