== Start
> BGM Home FADE=2 FADEOUT=1
> CAMERA Zoom=140% TARGET_OFFSET=-2,-1
> BACKGROUND harbour in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> UILAYER AfterYou
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1.2
> ACTOR Per POS=right9 EXPRESSION=smug
> SFX Step
> MOVE Per Center 1.2 OutSine
Per: The rules of the regatta. One: the last boat home wins. @ra01
Per: Two: nobody may stop, land or turn back. Three: we do not discuss the water. @ra02
> MOVE Per right9 0.8
> ACTOR Boat AS=@FSRowboat POS=center-4.5@0.27 POS_Y=2.1
> ACTOR SecondBoat AS=@FSRowboat POS=center-3@0.27 POS_Y=2.5
> ACTOR ThirdBoat AS=@FSRowboat POS=center-1.5@0.27 POS_Y=2
> ACTOR FourthBoat AS=@FSRowboat POS=center0@0.27 POS_Y=2.4
> ACTOR FifthBoat AS=@FSRowboat POS=center1.5@0.27 POS_Y=2.1
> ACTOR SixthBoat AS=@FSRowboat POS=center3@0.27 POS_Y=2.6
> SFX Creak
Six boats lie at the quay. The start was at eight. It is half past nine. @ra03
> CLEAR all 0.3
> ACTOR Gar POS=left-8 EXPRESSION=neutral
> MOVE Gar Left 0.9 OutSine
Gar: After you. @ra04
> ACTOR Col POS=right9 EXPRESSION=smile
> MOVE Col Right 0.7 OutSine
Col: No, no. After you. I have drawn you in front. @ra05
> SFX Page
> CLEAR all 0.2
> BACKGROUND regattamap crossfade 0.5
The map shows six boats on the open lake. It is a hopeful map. @ra06
> BACKGROUND harbour crossfade 0.4
> ACTOR Gar POS=Left
> ACTOR Col POS=Right
Gar: [e=closed]Rope's wet. @ra07
Col: [e=think]It is a rope on a lake. @ra08
Gar: Can't start with a wet rope. @ra09
> WAIT 1
* Push off first @ra10
    > CLEAR all 0.2
    > ACTOR Boat AS=@FSRowboat POS=center-4.5@0.27 POS_Y=2.1
    > ACTOR SecondBoat AS=@FSRowboat POS=center-3@0.27 POS_Y=2.5
    > ACTOR ThirdBoat AS=@FSRowboat POS=center-1.5@0.27 POS_Y=2
    > ACTOR FourthBoat AS=@FSRowboat POS=center0@0.27 POS_Y=2.4
    > ACTOR FifthBoat AS=@FSRowboat POS=center1.5@0.27 POS_Y=2.1
    > ACTOR SixthBoat AS=@FSRowboat POS=center3@0.27 POS_Y=2.6
    > SFX Oars
    > MOVE SixthBoat right9@0.27 4 InOutSine WAIT=false
    You push off. Behind you, five crews applaud. Nobody moves. @ra11
    > CLEAR all 0.2
    > ACTOR Gar POS=Left
    Gar: [e=smile]Brave. You'll lose. @ra12
* Wait for the duck @ra13
    > CLEAR all 0.2
    > ACTOR Duck AS=@FSDuck POS=left-9@0.42 POS_Y=1.5
    > SFX Splash
    > MOVE Duck center1.4@0.42 4 OutSine WAIT=false
    A duck swims past the quay. Everybody looks relieved. @ra14
    > CLEAR Duck 0
    > ACTOR Gar POS=Left
    > ACTOR Col POS=Right
    Col: [e=surprised]Then the duck has started. It was not even entered. @ra15
> CLEAR all 0.3
> ACTOR Per POS=Center EXPRESSION=neutral
Per: The regatta has begun. I have noted the time. It will not happen again. @ra16
> CLEAR Per 0.3
> ACTOR Gar POS=Center EXPRESSION=neutral
> UILAYER AfterYou HIDE
> BACKGROUND lake crossfade 0.8
> SFX Oars
> OBJECT Knot POSITION=0.2,-6.1,0 LOCAL_SCALE=2,2,1 FADE_IN=0.4
At midnight, the harbour is still within reach. Garret looks at it and ties a knot. @ra17
> OBJECT Knot FADE_OUT=0.3
> WAIT 1
> ACTOR Gar POS=closeup
Gar: [e=smile]Good start. @ra18
