== Start
: Preset TutorialPreset
> NAVIGATE Training
> TUT_ACTOR Wes
> SORT_CHOOSEN
> SELECT_CHOOSEN
> CHECK_CHARACTER_LEVEL level=24 JumpIfComplete=Grown
Wes: The next level costs lesson seeds. You have plenty. #press @tl06
> CONTINUE_BY_BUTTON LevelUp
> WAIT_FOR_VIEWTYPE CharacterLevelUpView ContinueOnTimeout=4
Wes: One press, one level. #press @tl03
> CONTINUE_BY_BUTTON Raise interactable=true
> VISIBLE false
> INTERACTABLE false
> WAIT 2       // for the message of new strength
> VISIBLE true
> INTERACTABLE true
-> Grown
== Grown
> SAVE LevelUpDone
