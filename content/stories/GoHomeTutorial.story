== Start
: Preset TutorialPreset
: HasNoDecline true
> TUT_ACTOR Wes
Wes: That was the first night. It stays here. I show everybody round: I have the lamp. @gh01
> SAVE PrologueDone
Wes: Home is this way. Press the house. #press @gh02
> CONTINUE_BY_BUTTON GoHome
