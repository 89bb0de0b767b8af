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
Wes: The same friends as before. In you go. #press @tts04
> CONTINUE_BY_BUTTON Start
> HIDE_TUT_ACTOR
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=12
> WAIT_BATTLE_INTRO
> PAUSE_BATTLE
> BOTTOM_UI
> TUT_ACTOR Wes
Wes: Watch a little. Once you see how it ends, the arrow in the corner takes you there. @tts02
> HIDE_TUT_ACTOR
> RESUME_BATTLE
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ConquestTowerView
> WAIT 1
> WAIT_FOR_VIEWTYPE ConquestTowerView
> FULL_UI
> VISIBLE true
> INTERACTABLE true
> TUT_ACTOR Wes
-> Known
== Known
Wes: If a floor is too hard, train a little and come back. @tts03
> SAVE TowerSkipDone
-> End
== End
