== Start
: Preset TutorialPreset
> NAVIGATE Conquest
> TUT_ACTOR Wes
> DISPLAY_OFFSET_Y 1270      // between the first floor and the sky
Wes: The tower. Its books are overdue, so it grew upwards to hide them. @ttw01
> CHECK_CONQUEST_LEVEL levelIndex=0 JumpIfComplete=Climbed
Wes: Somebody waits on every floor. Your friends manage this one alone, like most. The one after it is yours. #press @ttw02
> CONTINUE_BY_BUTTON Climb
> WAIT_FOR_VIEWTYPE BattleConfirmationView ContinueOnTimeout=4
> RESET_OFFSET
> CHECK_PLATOON_EMPTY JumpOnEmpty=Climbed
> WAIT_FOR_BATTLE_READY JumpOnError=Climbed
> HIDE_TUT_ACTOR
> CONTINUE_BY_BUTTON Start
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=12
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> INTERACTABLE true       // nobody climbs on before the guide is back
> WAIT 1
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> VISIBLE true
> INTERACTABLE true
> TUT_ACTOR Wes
-> Climbed
== Climbed
> DISPLAY_OFFSET_Y 1270
Wes: One floor up. The higher you stand, the more the campus earns. Your own fight waits up here. First, home. @ttw04
> SAVE TowerDone
-> End
== End
