== Start
> BGM SecondChair FADE=2 FADEOUT=1
> BACKGROUND corridor in 0.8
> ACTOR Nik POS=Center EXPRESSION=smile
Nik: Good evening, library, and thank you, you may stay closed. @nl00
He greets every lock by name. Each one clicks. @nl01
> CLEAR all 0.2
> BACKGROUND greendoor crossfade 0.8
> ACTOR Nik POS=Left EXPRESSION=neutral
> OBJECT Lantern1 AS=Light POSITION=1.2,-6.3,0 LOCAL_SCALE=3,3,1 FADE_IN=0.4
> SFX Tap
At the green door he says nothing. He only sets down the second lantern. @nl02
* Ask why @nl03
    Nik: [e=neutral]So that nobody on the other side need think that ours is dark. @nl04
* Set yours beside it @nl05
    > OBJECT Lantern2 AS=Light POSITION=3.2,-6.3,0 LOCAL_SCALE=3,3,1 FADE_IN=0.4
    Nik: [e=shy]Two are, I admit, a great deal more polite than one. @nl06
> CLEAR all 0.4
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> OBJECT Lantern1 DESTROY
> OBJECT Lantern2 DESTROY
> BACKGROUND corridor
> OVERLAY Fade TO=0.6 TIME=0.1
> SCREEN FADEOUT TIME=1
You walk back in the dark. It is not far, if somebody hums. @nl07
