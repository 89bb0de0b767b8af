== Start
: Preset TutorialPreset
> NAVIGATE Home
> TUT_ACTOR Wes
Wes: Your friends get ready first. There's a tower, and it pushes back. This way. #press @tl01
> CONTINUE_BY_BUTTON Characters
> WAIT_FOR_VIEWTYPE CharactersView ContinueOnTimeout=4
Wes: Those you don't know came on earlier boats. They practise in here. #press @tl05
> CONTINUE_BY_BUTTON Training
> WAIT_FOR_VIEWTYPE TrainingView ContinueOnTimeout=4
> NAVIGATE Training
> SORT_CHOOSEN
> SELECT_CHOOSEN
> CHECK_CHARACTER_LEVEL level=24 JumpIfComplete=Grown
Wes: Somebody has practised on the boat. The next level costs lesson seeds. You have plenty. #press @tl02
> CONTINUE_BY_BUTTON LevelUp
> WAIT_FOR_VIEWTYPE CharacterLevelUpView ContinueOnTimeout=4
Wes: One press, one level. #press @tl03
> CONTINUE_BY_BUTTON Raise interactable=true
> VISIBLE false
> INTERACTABLE false
> WAIT 2       // for the message of new strength
> VISIBLE true
> INTERACTABLE true
> DISPLAY_OFFSET_Y -700      // one wants to see whom it was good for
-> Grown
== Grown
Wes: Taller already. I'll hang the lamp higher. @tl04
> SAVE LevelUpDone
