== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
if $global.FirstName == ""
    Wes: There you are. What should we call you? Percival writes very small, so anything fits. @ts05
    > VISIBLE false
    > INTERACTABLE false
    > SHOW_NAME_INPUT
    > VISIBLE true
    > INTERACTABLE true
    Wes: FirstName. It looks good on a lamp. @ts06
Wes: Friends first. They come when somebody writes, and the first letter costs nothing. @ts02
> VISIBLE false
> INTERACTABLE false
> SHOWPOPUP FirstSummon
> SAVE SummonTutorialDone
