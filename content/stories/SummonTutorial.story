== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: There you are. The next chapter waits up in the tower. I'll show you how one gets there. @ts01
if $global.FirstName == ""
    Wes: First the register. What should we call you? Percival writes very small, so anything fits. @ts05
    > VISIBLE false
    > INTERACTABLE false
    > SHOW_NAME_INPUT
    > VISIBLE true
    > INTERACTABLE true
    Wes: FirstName. It looks good on a lamp. @ts06
Wes: Friends first. People come here when somebody invites them. @ts02
Wes: So we write. The first letter costs nothing. @ts03
> VISIBLE false
> INTERACTABLE false
> SHOWPOPUP FirstSummon
> VISIBLE true
> INTERACTABLE true
> SAVE SummonTutorialDone
Wes: More lamps to light. Good. My hands were getting cold. @ts04
