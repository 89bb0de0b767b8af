== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: One more thing. Nobody here goes out alone. It's a rule. It's also nicer. @tt01
-> Look
== Look
> NAVIGATE TeamManagement
> CHECK_PLATOON_FULL JumpIfComplete=Together JumpOnError=Leave
Wes: This is who goes when you go. They came on the boats before yours. There's room for more. @tt02
Wes: Let everybody find a place. #press @tt03
> CONTINUE_BY_BUTTON FillAll interactable=true
-> Together
== Together
Wes: Touch one, then another, and they change places. They don't mind. @tt04
Wes: Seven, eight... All here. Next, the campus. Back this way. #press @tt05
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
