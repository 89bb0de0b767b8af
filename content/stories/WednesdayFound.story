== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND greenhouse in 1
> SFX Pipes LOOP IN=1.5 OUT=1
> UILAYER Greenhouse
> ACTOR Arn POS=Right EXPRESSION=shy
Arn: Quietly, please. There are forty birds here. Thirty-nine are asleep. @wf01
> SFX Step
> ACTOR Wil POS=left-8 EXPRESSION=laugh
> MOVE Wil Left 0.5 OutSine
Wil: And number forty? @wf02
Arn: [e=worried]Is pretending. @wf03
> BGM Home STOP FADE=1
> CLEAR all 0.4
> OBJECT Bird1 AS=Bird POSITION=-4.9,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird2 AS=Bird POSITION=-3.7,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird3 AS=Bird POSITION=-2.5,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird4 AS=Bird POSITION=-1.3,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird5 AS=Bird POSITION=-0.1,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird6 AS=BirdWithPost POSITION=1.1,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird7 AS=Bird POSITION=2.3,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird8 AS=Bird POSITION=3.5,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird9 AS=Bird POSITION=4.7,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird10 AS=Bird POSITION=-6.1,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird11 AS=Bird POSITION=-7.3,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird12 AS=Bird POSITION=-8.5,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird13 AS=Bird POSITION=-9.7,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird14 AS=Bird POSITION=-10.9,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird15 AS=Bird POSITION=5.9,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird16 AS=Bird POSITION=7.1,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird17 AS=Bird POSITION=8.3,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird18 AS=Bird POSITION=9.5,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Bird19 AS=Bird POSITION=10.7,-4.5,0 LOCAL_SCALE=0.75,0.75,1
> CAMERA Zoom=190% TARGET_OFFSET=-2,-3 TIME=0.5
> CAMERA Zoom=190% TARGET_OFFSET=1.4,-3 TIME=1.8
Forty birds sit in a row with their eyes shut. One has a letter under its wing. @wf04
> OBJECT Bird1 FADE_OUT=0.5
> OBJECT Bird2 FADE_OUT=0.5
> OBJECT Bird3 FADE_OUT=0.5
> OBJECT Bird4 FADE_OUT=0.5
> OBJECT Bird5 FADE_OUT=0.5
> OBJECT Bird6 FADE_OUT=0.5
> OBJECT Bird7 FADE_OUT=0.5
> OBJECT Bird8 FADE_OUT=0.5
> OBJECT Bird9 FADE_OUT=0.5
> OBJECT Bird10 FADE_OUT=0.5
> OBJECT Bird11 FADE_OUT=0.5
> OBJECT Bird12 FADE_OUT=0.5
> OBJECT Bird13 FADE_OUT=0.5
> OBJECT Bird14 FADE_OUT=0.5
> OBJECT Bird15 FADE_OUT=0.5
> OBJECT Bird16 FADE_OUT=0.5
> OBJECT Bird17 FADE_OUT=0.5
> OBJECT Bird18 FADE_OUT=0.5
> OBJECT Bird19 FADE_OUT=0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
> ACTOR Arn POS=Right
> ACTOR Wil POS=Left
Wil: [e=surprised]Wednesday! That is post! I am the post! @wf05
> WAIT 1
> BGM Home FADE=3
> CLEAR all 0.3
> OBJECT Wednesday POSITION=0,-6.4,0 LOCAL_SCALE=3.4,3.4,1 FADE_IN=0.3
The bird opens one eye, reads the address once more, and closes it. @wf06
> OBJECT Wednesday FADE_OUT=0.3
> ACTOR Wil POS=Left
> ACTOR Arn POS=Right
Arn: [e=smile]It takes its work seriously. It learned that from the owls. @wf07
* Offer it a stamp @wf08
    > SFX Tap
    > OBJECT Stamp POS=Right OFFSET_POSITION=0,3.3,0 FADE_IN=0.3
    The bird takes the stamp, looks at the back, and sticks it on Arnold. @wf09
    Arn: [e=surprised]Then I am going, too. @wf10
    > OBJECT Stamp FADE_OUT=0.3
* Wait with it @wf11
    > WAIT 1
    > ACTOR Wil EXPRESSION=closed
    > OBJECT Sleeper AS=BirdWithPost POSITION=0,-6,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
    After an hour the bird is really asleep. So is Wilmot. @wf12
    Arn: [e=smile]That is the best way to visit. @wf13
    > OBJECT Sleeper FADE_OUT=0.3
> ACTOR Arn POS=closeup
Arn: [e=neutral]It isn't lost, you know. It is on its way. It always was. @wf14
> WAIT 1
> ACTOR Arn POS=Right
Wil: [e=smile]Then nobody should hurry it. @wf15
