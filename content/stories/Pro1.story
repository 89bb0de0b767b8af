== Start
if $SAVE_Companion == ""
    set $SAVE_Companion = "Wes"
> BGM ElevenLanterns FADE=2 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
Eleven Lanterns @p1a
> AUTOLINE 3.5
> BACKGROUND lake in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> TEXT STYLE=default
> UILAYER Lake
> SFX Oars
The lake is black and the boat is small. Your trunk has the better seat. @la01
> ACTOR Gar POS=right-0.3 EXPRESSION=neutral
Gar: Hold the lantern higher. @la02
Gar: Not that high. The fish look up. @la03
> SCREEN NOISE boat 1.4 0.3
> SFX Splash
> SCREEN SHAKE Big TIME=0.6
> BACKGROUND lakedark crossfade 0.2
A wave. Then there is no lantern. @la61
> SCREEN FADEIN TIME=0.15
> WAIT 0.15
> BGM ElevenLanterns STOP FADE=0.4
> CLEAR all 0
> SCREEN NOISE CLEAR
> SFX Oars
> WAIT 0.4
> CAMERA Zoom=260% TARGET_OFFSET=-3.2,-2.4
> OBJECT Glow AS=SunkLight POSITION=-2.5,-4.4,0 LOCAL_SCALE=1.5,1.5,1
> SCREEN FADEOUT TIME=0.6
> CAMERA TARGET_OFFSET=-1.8,-3.6 TIME=6 WAIT=false
> SFX Oars
Under the boat a light passes, slowly, from the bow to the stern. @la62
> SCREEN FADEIN TIME=0.3
> SFX Drop
> WAIT 0.6
> OBJECT Glow DESTROY
> BACKGROUND wetlantern
> CAMERA Zoom=140% TARGET_OFFSET=0,-1
> SCREEN FADEOUT TIME=0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=2.5 WAIT=false
Your lantern is standing on the trunk again, dripping and burning. @la63
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND lake crossfade 0.5
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=left0.3 EXPRESSION=surprised
    Lin: Again. @p1b
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=left0.3 EXPRESSION=surprised
    Qui: Nobody will believe it, and it is the first thing tonight that I haven't improved. @p1d
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=left0.3 EXPRESSION=neutral
    Cas: The cat said thank you. @p1e
else
    > ACTOR Wes POS=left0.3 EXPRESSION=smile
    Wes: One wick, trimmed. I'd have done that for you. @p1c
> CLEAR all 0.2
> ACTOR Gar POS=right-0.3 EXPRESSION=surprised
Gar: I dropped eleven here. @la64
> WAIT 1
Gar: [e=worried]None came back. @la65
> BGM ElevenLanterns FADE=3 FADEOUT=1
You have one trunk, one damp letter and no umbrella. @la04
Gar: [e=neutral]Letter's wet. @la05
Gar: What does it say? @la06
> CLEAR all 0.2
> BACKGROUND invitation crossfade 0.5
“There is a bed free. Come in, it is late.” No name stands under it. @la07
> BACKGROUND lake crossfade 0.5
> ACTOR Gar POS=right-0.3 EXPRESSION=surprised
Gar: [e=surprised]Hm. Who did you ask? @la08
> CLEAR all 0.2
> BACKGROUND paperboat crossfade 0.6
You had folded a paper boat, put it on a river, and expected no answer. @la09
> BACKGROUND lake crossfade 0.6
> ACTOR Gar POS=right-0.3 EXPRESSION=neutral
Gar: [e=neutral]What was on it? On the boat. @la10
* “A bed, please.” @la11
    set $SAVE_Boat = "bed"
    Gar: [e=smile]Short. Good. It was a small boat. @la12
* “Is anyone awake?” @la13
    set $SAVE_Boat = "awake"
    Gar: [e=smug]Here? All of us. It's night. @la14
* “Where does this go?” @la15
    set $SAVE_Boat = "where"
    Gar: [e=smile]The river? Here. Then it stops for the night, like you. @la16
> SAVE_VARIABLES
> CLEAR all 0.3
> SFX Oars
He rows. After a while he ties a knot in a bit of rope and puts it in your hand. @la17
You have the feeling that this was a long conversation. @la18
> CAMERA Zoom=150% TARGET_OFFSET=2,0 TIME=5 WAIT=false
Ahead somebody blows a whistle. You have been seen. @la67
> WAIT 1
