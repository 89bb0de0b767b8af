== Start
> BGM Home FADE=2 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
One Chair Too Many @p5a
> AUTOLINE 3.5
> BACKGROUND fireside in 0.8
> SFX Fire LOOP IN=1.5 OUT=1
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
> CLEAR all 0.2
> BACKGROUND threebowls crossfade 0.4
It fills three bowls exactly, and there is a spoon in each. @la46
> BACKGROUND fireside crossfade 0.4
> SFX Tap
> OBJECT Chair1 AS=Chair POSITION=-3.9,-5.5,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
> WAIT 0.2
> SFX Tap
> OBJECT Chair2 AS=Chair POSITION=-1.4,-5.5,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
> WAIT 0.2
> SFX Tap
> OBJECT Chair3 AS=Chair POSITION=1.1,-5.5,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
> WAIT 0.2
> SFX Tap
> OBJECT WetChair POSITION=3.6,-5.5,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
Niklas puts four chairs at the fire. There are three of you. @p5b
You reach for the fourth. @p5c
> BGM Home STOP FADE=0.6
> ACTOR Nik POS=closeup EXPRESSION=neutral
Nik: [e=neutral]That one is taken. @la49
> CLEAR all 0.3
> BGM LowWater FADE=3 FADEOUT=1
> CAMERA Zoom=170% TARGET_OFFSET=2.2,-4.2 TIME=0.8
> SFX Drop
Nobody sits in it. The seat is wet. @la50
> OBJECT LetterInHand POSITION=3.6,-3.9,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.3
You hang your letter over the back of it, to dry. @la66
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Left EXPRESSION=closed DRAW_ORDER=FRONT
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Left EXPRESSION=closed DRAW_ORDER=FRONT
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Left EXPRESSION=closed DRAW_ORDER=FRONT
else
    > ACTOR Wes POS=Left EXPRESSION=closed DRAW_ORDER=FRONT
> OBJECT RaisedSpoon POS=Left OFFSET_POSITION=1.6,2.3,0 LOCAL_SCALE=1.6,1.6,1 FADE_IN=0.3
Niklas goes on his round. Beside you somebody has fallen asleep. The spoon is still up. @p5d
> UILAYER Fire HIDE
> OBJECT RaisedSpoon FADE_OUT=0.2
> CLEAR all 0.2
> OBJECT LetterInHand FADE_OUT=0.8
> OBJECT Chair1 FADE_OUT=0.8
> OBJECT Chair2 FADE_OUT=0.8
> OBJECT Chair3 FADE_OUT=0.8
> OBJECT WetChair FADE_OUT=0.8
> BACKGROUND invitation3 crossfade 0.8
When you pick up your letter again, it has one more line: “Have you eaten?” @p5e
* Write: “Yes. Soup.” @la68
    set $SAVE_Supper = "soup"
* Write: “Yes. Have you?” @la69
    set $SAVE_Supper = "asked"
> SAVE_VARIABLES
> CAMERA Zoom=112% TARGET_OFFSET=0,0.6 TIME=3 WAIT=false
Your words sink into the paper and are gone. @la70
> WAIT 1
