== Start
> BGM Home FADE=3 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
Four Hundred and Twelve @p4a
> AUTOLINE 3.5
> BACKGROUND lamp412 in 0.8
> TEXT STYLE=default
> UILAYER Lamps
Of all the numbered lamps along the wall, only one is dark. @la37
> BACKGROUND corridor crossfade 0.5
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Right EXPRESSION=neutral
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Right EXPRESSION=neutral
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Right EXPRESSION=neutral
> ACTOR Wes POS=left-8 EXPRESSION=neutral
> MOVE Wes Left 1.6 OutSine
Wes: Four hundred and nine. Four hundred and ten. Four hundred and eleven... @la38
if $SAVE_Companion == "Wes"
    Wes: [e=smile]There you are, FirstName. Could you hold this? I need both hands for the small ones. @p4b
else
    Wes: [e=smile]Oh, it's you, from the pier. Could you hold this? I need both hands for the small ones. @la39
> SFX Match
> SCREEN FADEIN COLOR=#ffc070 TIME=0.15
> WAIT 0.15
> CLEAR all 0
> BACKGROUND lamp412lit
> SCREEN FADEOUT COLOR=#ffc070 TIME=1
A flame stands up behind the glass. Lamp 412 has been dark since spring. @la40
> BACKGROUND corridor crossfade 0.5
> ACTOR Wes POS=Left EXPRESSION=smile
Wes: There. That's everybody home. Now I can go to bed. @la41
> CLEAR all 0.3
> BACKGROUND lake crossfade 0.5
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> CAMERA Zoom=230% TARGET_OFFSET=2.4,0.6 TIME=0.5 WAIT=false
Below the window the lake repeats every lamp. He counts again. @p4c
Wes (off): Four hundred and twelve up here. Four hundred and eleven in the water. @p4d
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> SFX Lake STOP OUT=1
> BACKGROUND corridor crossfade 0.5
> ACTOR Wes POS=Left EXPRESSION=smile
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Right EXPRESSION=neutral
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Right EXPRESSION=neutral
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Right EXPRESSION=neutral
Wes: [e=smile]I count badly when I'm happy. @p4e
if $SAVE_Companion == "Lin"
    Lin: Count soup. @p4f
else if $SAVE_Companion == "Qui"
    Qui: “Four hundred and eleven,” he said, and I haven't improved it, and it keeps looking at me. @p4g
else if $SAVE_Companion == "Cas"
    Cas: It was dark all spring. I got used to it. @p4h
You ask whose lamp it was. @la42
Wes: [e=neutral]I light them. I don't ask. @la43
> BGM Home STOP FADE=1
> WAIT 1
Wes: [e=sad]I should have asked. @la44
> WAIT 1
