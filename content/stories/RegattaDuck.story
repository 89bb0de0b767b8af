== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND canal in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> UILAYER Round
> ACTOR Duck AS=@FSDuck POS=center-1.9@0.55 POS_Y=0.3
> SFX Splash
> WAIT 0.6
The first mark is a duck. Every boat has to go round it once. @rd01
> MOVE Duck right9@0.55 1.6 InSine
> CLEAR Duck 0
> ACTOR Max POS=Left EXPRESSION=laugh
Max: Left! Left! No, the song goes left! You row right! @rd02
> SFX Oars
> MOVE Max left1.4 0.5
> MOVE Max left-0.4 0.6
> MOVE Max Left 0.4
Max sings one song and rows another. The boat does both. @rd03
> ACTOR Ost POS=Right EXPRESSION=surprised
> CLEAR all 0.2
> ACTOR Duck AS=@FSDuck POS=left-9@0.55 POS_Y=0.3
> MOVE Duck right9@0.55 3 WAIT=false
> WAIT 1.4
> ACTOR Ost POS=Right EXPRESSION=surprised
Ost: The duck is moving! Somebody tell it that it's a buoy! @rd04
> CLEAR Duck 0
> ACTOR Max POS=Left
Max: [e=surprised]It's going round us! @rd05
Ost: [e=smile]Then we are the buoy! I always wanted to be useful! @rd06
> SFX Tap
> OBJECT ClosedUmbrella POSITION=0,-6.1,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.3
An umbrella floats by. Ostin shakes hands with the handle. @rd07
> OBJECT ClosedUmbrella FADE_OUT=0.3
Max: [e=worried]Is that stopping? Are we stopping? @rd08
Ost: We are greeting! @rd09
* Follow the duck @rd10
    > CLEAR all 0.2
    > ACTOR Duck AS=@FSDuck POS=center-1.9@0.55 POS_Y=0.3
    > CAMERA Zoom=120% TARGET_OFFSET=0.2,-1.9 TIME=1
    > CAMERA Zoom=120% TARGET_OFFSET=-1,-1.9 TIME=6 WAIT=false
    You follow the duck. The duck follows you. After an hour, nobody is ahead. @rd11
    > CLEAR Duck 0.2
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > ACTOR Max POS=Left
    Max: [e=laugh]Best round ever! @rd12
* Let the duck pass @rd13
    > CLEAR all 0.2
    > ACTOR Duck AS=@FSDuck POS=left-9@0.55 POS_Y=0.3
    > MOVE Duck center-1.9@0.55 2 OutSine
    > WAIT 1.5
    You raise the oars. The duck passes, looks at everybody, and waits. @rd14
    > CLEAR Duck 0.2
    > ACTOR Ost POS=Right
    Ost: [e=worried]It's waiting for us! That's against the rules! @rd15
> SFX Flap
> CLEAR all 0.2
> ACTOR Duck AS=@FSDuck POS=center-1.2@0.36 POS_Y=2.9
> ACTOR Boat AS=@FSRowboat POS=center-1.2@0.8 POS_Y=-1
In the end the duck gets tired and sits down in the boat. @rd16
> CLEAR all 0.2
> ACTOR Max POS=Left
> ACTOR Ost POS=Right
Max: [e=think]Does that count? @rd17
Ost: [e=laugh]As a passenger! Passengers slow us down! @rd18
> CLEAR all 0.3
> BGM Home STOP FADE=1
> ACTOR Duck AS=@FSDuck POS=center-1.2@0.36 POS_Y=2.9
> ACTOR Boat AS=@FSRowboat POS=center-1.2@0.8 POS_Y=-1
> BGM OneSeat FADE=2
> WAIT 1
You are in last place. Max sings quietly now, and in time. @rd19
