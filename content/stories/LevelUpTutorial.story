== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
> NAVIGATE Training
> ACTOR_POSITION offset=60
> SORT_CHOOSEN
> SELECT_CHOOSEN
> CHECK_CHARACTER_LEVEL level=24 JumpIfComplete=Grown
Wes: People grow here. Mostly at night, and mostly when somebody looks after them. @tl01
Wes: You could start with this one. #press @tl02
> CONTINUE_BY_BUTTON LevelUp
> WAIT_FOR_VIEWTYPE CharacterLevelUpView ContinueOnTimeout=4
> DISPLAY_OFFSET_Y 800
Wes: One press is enough for now. #press @tl03
> CONTINUE_BY_BUTTON Raise interactable=true
-> Grown
== Grown
Wes: Taller already. I'll hang the lamp higher. @tl04
> SAVE LevelUpDone
