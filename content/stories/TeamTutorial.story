== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
-> Look
== Look
> NAVIGATE TeamManagement
> CHECK_PLATOON_FULL JumpIfComplete=Together JumpOnError=Leave
Wes: Your team. Four go first. The others step in when somebody falls. #press @tt07
> CONTINUE_BY_BUTTON FillAll interactable=true
-> Together
== Together
Wes: All here. Back this way. #press @tt05
-> Leave
== Leave
> TEAM_MANAGEMENT_PREPARE_AWAIT_EXIT
> CONTINUE_BY_BUTTON Back
> TEAM_MANAGEMENT_AWAIT_EXIT JumpOnError=Again
> SAVE TeamDone
-> End
== Again
Wes: The list came back blank. It happens when it's damp. Once more. @tt06
-> Look
== End
