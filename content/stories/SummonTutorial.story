== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: There you are. I'll show you where things are. It isn't far. @ts01
if $global.FirstName == ""
    Wes: First the register. What should we call you? Percival writes very small, so anything fits. @ts05
    > VISIBLE false
    > INTERACTABLE false
    > SHOW_NAME_INPUT
    > VISIBLE true
    > INTERACTABLE true
    Wes: FirstName. It looks good on a lamp. @ts06
Wes: Nobody comes here unasked. Some have waited a while to be asked. @ts02
Wes: So we write. I've brought paper. @ts03
> VISIBLE false
> INTERACTABLE false
> SHOWPOPUP FirstSummon
> VISIBLE true
> INTERACTABLE true
> SAVE SummonTutorialDone
Wes: More lamps to light. Good. My hands were getting cold. @ts04
