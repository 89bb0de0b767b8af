== Start
: Preset TutorialPreset
: HasNoDecline true
> TUT_ACTOR Wes
Wes: That was the first night. It stays here, if you want to read it again. @gh01
> SAVE PrologueDone
Wes: Your room is this way. Press the house. #press @gh02
> CONTINUE_BY_BUTTON GoHome
