== Start
: Preset TutorialPreset
> NAVIGATE Conquest
> TUT_ACTOR Wes
> CHECK_CONQUEST_LEVEL levelIndex=1 JumpIfComplete=Known
Wes: Another floor. You know how it goes now. #press @tts01
> CONTINUE_BY_BUTTON Climb
> WAIT_FOR_VIEWTYPE BattleConfirmationView ContinueOnTimeout=4
> CHECK_PLATOON_EMPTY JumpOnEmpty=Known
> WAIT_FOR_BATTLE_READY JumpOnError=Known
> CONTINUE_BY_BUTTON Start
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=12
> WAIT_BATTLE_INTRO
> PAUSE_BATTLE
> BOTTOM_UI
Wes: If you can see how it ends, press the arrow in the corner. If you can't, stay. The faces at the top take turns. @tts02
> HIDE_TUT_ACTOR
> RESUME_BATTLE
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> WAIT 1
> FULL_UI
> VISIBLE true
> INTERACTABLE true
> TUT_ACTOR Wes
-> Known
== Known
Wes: If a floor is too much, sleep on it. Those up there get tired, too. @tts03
> SAVE TowerSkipDone
-> End
== End
