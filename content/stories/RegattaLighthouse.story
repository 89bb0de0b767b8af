== Start
> BGM Home FADE=2 FADEOUT=1
> CAMERA Zoom=150% TARGET_OFFSET=0,-3
> BACKGROUND lighthouse in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> CAMERA Zoom=150% TARGET_OFFSET=0,4 TIME=4 EASE=InOutSine WAIT=false
> UILAYER Lighthouse
The lighthouse stands on a rock and looks at everyone who passes. @rl01
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> ACTOR Col POS=left-8 EXPRESSION=smug
> SFX Oars
> MOVE Col Left 1 OutSine
Col: Twice round it. I have measured the way. It is longer than it is. @rl02
> ACTOR Odo POS=Right EXPRESSION=surprised
Odo: What? @rl03
> FLIP_X Odo true
Odoric turns his right ear to Colby. @rl04
Odo: [e=laugh]Longer! Good! I told the bell I'd be late! It took that badly! @rl05
> CLEAR all 0.3
> SFX Creak
> CAMERA Zoom=170% TARGET_OFFSET=0,1.8 TIME=1.5
> OBJECT Question POSITION=0.75,0,0 FADE_IN=0.8
High up, a shutter opens. A note comes down on a string. @rl06
It says: “Why?” @rl07
> OBJECT Question FADE_OUT=0.3
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Col POS=Left
> ACTOR Odo POS=Right
> FLIP_X Odo false
Col: [e=think]In all these years it has never asked anything. @rl08
* “Because it is Saturday.” @rl09
    > CLEAR all 0.3
    > CAMERA Zoom=130% TARGET_OFFSET=0,2 TIME=0.6
    > BACKGROUND lighthousehere crossfade 0.4
    > BACKGROUND lighthouse crossfade 0.4
    > BACKGROUND lighthousehere crossfade 0.4
    > BACKGROUND lighthouse crossfade 0.4
    The string goes up. The light turns twice, thinking. @rl10
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > ACTOR Odo POS=Right
    Odo: [e=surprised]It's looking for a calendar! @rl11
* “Because we are winning.” @rl12
    > CLEAR all 0.2
    > ACTOR Boat AS=@FSRowboat POS=center-4.3@0.24 POS_Y=2.9
    > ACTOR SecondBoat AS=@FSRowboat POS=center-2.4@0.24 POS_Y=3.4
    > ACTOR ThirdBoat AS=@FSRowboat POS=center-0.4@0.24 POS_Y=2.7
    > ACTOR FourthBoat AS=@FSRowboat POS=center1.8@0.24 POS_Y=3.3
    > ACTOR FifthBoat AS=@FSRowboat POS=center4@0.24 POS_Y=2.8
    > BACKGROUND lighthousehere crossfade 0.4
    The string goes up. The light looks at the five boats in front of you. @rl13
    > CLEAR all 0.2
    > BACKGROUND lighthouse crossfade 0.4
    > ACTOR Col POS=Left
    > ACTOR Odo POS=Right
    Col: [e=shy]It can count. @rl14
> CLEAR Col 0.3
> ACTOR Jsn POS=Left EXPRESSION=sad
> SFX Splash
> OBJECT Shoe POS=Left OFFSET_POSITION=1.7,2.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
Jason comes up beside the boat, with a shoe. @rl15
Jsn: Right foot. Again. @rl16
> OBJECT Shoe FADE_OUT=0.3
Odo: [e=smile]You're swimming! That isn't a boat! @rl17
Jsn: [e=neutral]I'm the anchor. I came loose. @rl18
> BGM Home STOP FADE=1
> CLEAR all 0.3
> CAMERA Zoom=170% TARGET_OFFSET=0,1.8 TIME=1.5
> OBJECT Note POSITION=0.75,0,0 FADE_IN=0.8
Another note comes down: “Once more, then. I will hold the light still.” @rl19
> WAIT 1
> OBJECT Note FADE_OUT=0.3
> BGM OneSeat FADE=2
> CAMERA Zoom=130% TARGET_OFFSET=0,2 TIME=4 EASE=InOutSine
And for one round, it does. @rl20
