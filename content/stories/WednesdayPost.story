== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND nextroof in 1
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> UILAYER Chessboard
> SFX Flap
> WAIT 0.6
> SFX Knock
> OBJECT Wednesday POSITION=0.2,-3.8,0 FADE_IN=0
> SCREEN SHAKE Small TIME=0.4
Wednesday comes on a Wednesday. It lands on the board and knocks over a pawn. @wp01
> ACTOR Hec POS=Left EXPRESSION=surprised
Hec: This is my letter. I wrote it. It is addressed to me. @wp02
> ACTOR Wil POS=Right EXPRESSION=think
Wil: The address is perfect! It says who sent it. Twice! @wp03
Hec: [e=shy]I didn't know where they live. So I wrote where I do. @wp04
> WAIT 1
> CLEAR Wil 0.3
> ACTOR Arn POS=Right EXPRESSION=shy
Arn: It has brought every letter back. It thought you would like the company. @wp05
> WAIT 1
> CLEAR all 0.3
> SFX Page
> OBJECT Post1 AS=LetterInHand POSITION=-3,-4,0 LOCAL_SCALE=0.6,0.6,1 FADE_IN=0.3
> OBJECT Post2 AS=LetterInHand POSITION=-2.6,-4.1,0 LOCAL_SCALE=0.6,0.6,1 FADE_IN=0.6
> OBJECT Post3 AS=LetterInHand POSITION=-2.2,-4.2,0 LOCAL_SCALE=0.6,0.6,1 FADE_IN=0.9
There are thirty-one letters. Hector lays them next to the board, in order. @wp06
> OBJECT Post1 FADE_OUT=0.3
> OBJECT Post2 FADE_OUT=0.3
> OBJECT Post3 FADE_OUT=0.3
> ACTOR Hec POS=Left
> ACTOR Arn POS=Right
* Sit down at the board @wp07
    > SFX Tap
    You sit down on the other side and move the bishop. @wp08
    Hec: [e=smile]I was afraid of that one. Take your time. I will. @wp09
* Write a new address @wp10
    > CLEAR all 0.3
    > SFX Flap
    > OBJECT Wednesday FADE_OUT=0.3
    > BACKGROUND lake crossfade 1
    > OBJECT Wednesday POSITION=1,4,0 LOCAL_SCALE=0.7,0.7,1 FADE_IN=0.3
    > CAMERA Zoom=120% TARGET_OFFSET=0,2 TIME=3 WAIT=false
    You write: “To whoever is awake.” The bird reads it, nods, and flies out over the lake. @wp11
    > WAIT 1
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
    > OBJECT Wednesday FADE_OUT=0.6
    > BACKGROUND nextroof crossfade 0.6
    > ACTOR Hec POS=Left
    > ACTOR Arn POS=Right
    Hec: [e=smile]That should find somebody. @wp12
Arn: [e=smile]Was it good news? @wp13
> WAIT 1
> ACTOR Hec POS=closeup
Hec: [e=think]I will know on Tuesday. @wp14
