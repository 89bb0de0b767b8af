== Start
: Preset TutorialPreset
: HasNoSkip true
> SAVE PrologueDone
> TUT_ACTOR Wes
Wes: That was the first night. It stays here. Home is this way: press the house. #press @gh01
> CONTINUE_BY_BUTTON GoHome
