== Start
> BGM Home FADE=2 FADEOUT=1
> TEXT STYLE=Title
One Chair Too Many @p5a
> BACKGROUND commonroom in 0.8
> TEXT STYLE=default
> UILAYER Fire
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Left EXPRESSION=smile
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Left EXPRESSION=smile
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Left EXPRESSION=smile
else
    > ACTOR Wes POS=Left EXPRESSION=smile
> ACTOR Nik POS=Right EXPRESSION=smile
Nik: This soup was left over. It is still hot. @la45
It fills the bowl exactly, and there is a spoon beside it. @la46
> MOVE Nik right-1.4 0.8
> MOVE Nik Right 0.8
Niklas puts four chairs at the fire. There are three of you. @p5b
> WAIT 0.6
You reach for the fourth. @p5c
> BGM Home STOP FADE=0.6
> ACTOR Nik POS=closeup EXPRESSION=neutral
Nik: [e=neutral]That one is taken. @la49
> CLEAR all 0.3
> BGM LowWater FADE=3 FADEOUT=1
> SFX Drop
Nobody sits in it. The seat is wet. @la50
You hang your letter over the back of it, to dry. @la66
> WAIT 0.6
Niklas goes on his round. Beside you somebody has fallen asleep, spoon in hand. @p5d
> WAIT 1.5
> UILAYER Fire HIDE
> BACKGROUND answer crossfade 0.8
When you pick up your letter again, it has one more line: "Have you eaten?" @p5e
* Write: "Yes. Soup." @la68
    set $SAVE_Supper = "soup"
* Write: "Yes. Have you?" @la69
    set $SAVE_Supper = "asked"
> SAVE_VARIABLES
> CAMERA Zoom=122% TARGET_OFFSET=0,-1 TIME=3
Your words sink into the paper and are gone. There is no answer. @la70
> WAIT 1
