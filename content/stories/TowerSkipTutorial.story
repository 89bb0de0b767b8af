== Start
: Preset TutorialPreset
> NAVIGATE Conquest
> TUT_ACTOR Wes
> DISPLAY_OFFSET_Y 1270
> CHECK_CONQUEST_LEVEL levelIndex=1 JumpIfComplete=Known
Wes: Another floor. You know how it goes now. #press @tts01
> CONTINUE_BY_BUTTON Climb
> WAIT_FOR_VIEWTYPE BattleConfirmationView ContinueOnTimeout=4
> RESET_OFFSET
> CHECK_PLATOON_EMPTY JumpOnEmpty=Known
> WAIT_FOR_BATTLE_READY JumpOnError=Known
> HIDE_TUT_ACTOR
> CONTINUE_BY_BUTTON Start
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=40 JumpOnError=Known
> WAIT_BATTLE_INTRO
> TUT_ACTOR Wes
Wes: If you can see how it ends, the arrow in the corner takes you there. #press @tts02
> CONTINUE_BY_BUTTON Skip
> VISIBLE false
> INTERACTABLE false
> HIDE_TUT_ACTOR
> WAIT_FOR_VIEWTYPE ConquestTowerView
> INTERACTABLE true       // nobody climbs on before the guide is back
> WAIT 1
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> VISIBLE true
> INTERACTABLE true
-> Known
== Known
> SAVE TowerSkipDone
