== Start
> BGM Wind FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND nextroof in 1
> UILAYER Chimney
> ACTOR Hec POS=Left EXPRESSION=think
Hector sits by the third chimney, in front of a chessboard. One move is missing. @wl01
> ACTOR Hec EXPRESSION=worried
Hec: I sent my answer on Tuesday. By bird. The bird is called Wednesday. @wl02
> ACTOR Wil POS=right9 EXPRESSION=laugh
> SFX Step
> MOVE Wil Right 0.6 OutSine
Wil: A lost letter? Say no more! Really, I'm not allowed to hear more! @wl03
> SFX Page
Wilmot weighs an empty envelope in one hand, and smiles. @wl04
Wil: [e=smile]It was good news. I can feel where it was. @wl05
Hec: [e=think]It was a bishop. @wl06
Wil: [e=surprised]And who are you playing? @wl07
> WAIT 1
> ACTOR Hec POS=closeup
Hec: [e=neutral]I don't know. I have been thinking about it since breakfast. @wl08
> ACTOR Hec POS=Left
* Search the sky @wl09
    > CLEAR all 0.3
    > BACKGROUND pigeons crossfade 0.5
    > CAMERA Zoom=145% TARGET_OFFSET=-1.6,-1.4 TIME=0.5
    > CAMERA Zoom=145% TARGET_OFFSET=1.6,0 TIME=3.5 WAIT=false
    Clouds, a weathercock, eleven pigeons. None of them looks guilty. @wl10
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
    > BACKGROUND nextroof crossfade 0.5
* Search the board @wl11
    > CLEAR all 0.3
    > CAMERA Zoom=230% TARGET_OFFSET=-0.2,-4.6 TIME=0.8
    > OBJECT Feather POSITION=0.1,-3.9,0 LOCAL_SCALE=0.7,0.7,1 FADE_IN=0.3
    A feather lies on the board, two squares from where it should be. @wl12
    > OBJECT Feather FADE_OUT=0.3
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > ACTOR Hec POS=Left
    Hec: [e=surprised]That is a good move. @wl13
> ACTOR Hec POS=Left
> ACTOR Wil POS=Right
Wil: [e=laugh]To the greenhouse! That's where birds go when they have something to hide! @wl14
Hec: [e=shy]I'll come, too. When I have finished this thought. @wl15
> MOVE Wil right9 0.6
> CLEAR all 0.3
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> UILAYER Chimney HIDE TIME=0
> BACKGROUND greenhouse
> UILAYER Greenhouse TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Hec POS=left-8 EXPRESSION=think
> MOVE Hec Center 2 InOutSine
Hector arrives on Friday. @wl16
