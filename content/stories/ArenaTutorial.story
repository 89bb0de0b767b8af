== Start
: Preset TutorialPreset
> NAVIGATE Arena
> TUT_ACTOR Wes
Wes: This is where people go to lose politely. Some even win. @ta01
> CHECK_HAS_DONE_ARENA_TUTORIAL JumpIfComplete=Tired
Wes: They would all like a visit. The first one has put the kettle on. #press @ta02
> CONTINUE_BY_BUTTON Challenge interactable=true ViewType=ArenaView JumpOnError=Over
> HIDE_TUT_ACTOR
> WAIT_FOR_VIEWTYPE BattleView ContinueOnTimeout=40 JumpOnError=Over
> WAIT_BATTLE_INTRO
> PAUSE_BATTLE
> BOTTOM_UI
> TUT_ACTOR Wes
Wes: I've asked them to hold still for a moment. They're good at it. @ta04
Wes: The faces at the top tell whose turn it is. If you're in a hurry, so are they: see the corner. @ta05
> HIDE_TUT_ACTOR
> RESUME_BATTLE
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE ArenaView
> WAIT 1       // for the reward, which is looked at first
> WAIT_FOR_VIEWTYPE ArenaView
> FULL_UI
> VISIBLE true
> INTERACTABLE true
> TUT_ACTOR Wes
Wes: Well fought, all of you. I kept the soup warm. @ta06
-> Over
== Tired
Wes: Not tonight, though. You have knocked on every door already. @ta07
-> Over
== Over
> SAVE_CAMPUS ArenaDone
