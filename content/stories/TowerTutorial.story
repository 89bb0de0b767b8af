== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: Now the tower. Its books are overdue, so it grew upwards to hide them. #press @ttw01
> CONTINUE_BY_BUTTON Tower
> WAIT_FOR_VIEWTYPE ConquestTowerView ContinueOnTimeout=6
> NAVIGATE Conquest
> DISPLAY_OFFSET_Y 1270      // between the first floor and the sky
> CHECK_CONQUEST_LEVEL levelIndex=0 JumpIfComplete=Climbed
Wes: Somebody waits on every floor. Your friends manage this one alone. The one after it is yours. #press @ttw02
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
Wes: One floor up. That's all I know. The rest you find by being late for it. The next fight is yours. @ttw04
> BEGIN_WAIT_FOR_RESPONSE AccountsResponse
> SAVE EndDone
> END_WAIT_FOR_RESPONSE AccountsResponse       // else the tour would look for another chapter
-> End
== End
