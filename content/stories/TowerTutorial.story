== Start
: Preset TutorialPreset
> NAVIGATE Conquest
> TUT_ACTOR Wes
> DISPLAY_OFFSET_Y 1270      // between the first floor and the sky
> CHECK_CONQUEST_LEVEL levelIndex=0 JumpIfComplete=Climbed
Wes: The tower. Its books are overdue, so it grew upwards to hide them. Win, and you go one floor up. #press @ttw07
> CONTINUE_BY_BUTTON Climb
> WAIT_FOR_VIEWTYPE BattleConfirmationView ContinueOnTimeout=4
> RESET_OFFSET
> CHECK_PLATOON_EMPTY JumpOnEmpty=Climbed
> WAIT_FOR_BATTLE_READY JumpOnError=Climbed
> HIDE_TUT_ACTOR
> CONTINUE_BY_BUTTON Start
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=40 JumpOnError=Climbed
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> INTERACTABLE true       // nobody climbs on before the guide is back
> WAIT 1
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> VISIBLE true
> INTERACTABLE true
-> Climbed
== Climbed
> SAVE TowerDone
