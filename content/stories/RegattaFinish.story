== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND harbour in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> UILAYER Finish
> ACTOR Boat AS=@FSRowboat POS=center-4.5@0.27 POS_Y=2.1
> ACTOR SecondBoat AS=@FSRowboat POS=center-3@0.27 POS_Y=2.5
> ACTOR ThirdBoat AS=@FSRowboat POS=center-1.5@0.27 POS_Y=2
> ACTOR FourthBoat AS=@FSRowboat POS=center0@0.27 POS_Y=2.4
> ACTOR FifthBoat AS=@FSRowboat POS=center1.5@0.27 POS_Y=2.1
> ACTOR SixthBoat AS=@FSRowboat POS=center3@0.27 POS_Y=2.6
> WAIT 0.6
Sunday, nearly Monday. Six boats drift before the finish. Nobody rows. @rf01
> CLEAR all 0.3
> ACTOR Per POS=Right EXPRESSION=worried
Per: Somebody has to arrive. The table has been laid since Saturday. @rf02
> ACTOR Max POS=Left EXPRESSION=laugh
Max: After you! I've got a whole song left! @rf03
> SFX Oars
> CLEAR all 0.2
> ACTOR Boat AS=@FSRowboat POS=center-4.5@0.27 POS_Y=2.1
> ACTOR SecondBoat AS=@FSRowboat POS=center-3@0.27 POS_Y=2.5
> ACTOR ThirdBoat AS=@FSRowboat POS=center-1.5@0.27 POS_Y=2
> ACTOR FourthBoat AS=@FSRowboat POS=center0@0.27 POS_Y=2.4
> ACTOR FifthBoat AS=@FSRowboat POS=center1.5@0.27 POS_Y=2.1
> ACTOR SixthBoat AS=@FSRowboat POS=center3@0.27 POS_Y=2.6
> MOVE Boat center-4.1@0.27 2 OutSine WAIT=false
> MOVE SecondBoat center-2.5@0.27 2 OutSine WAIT=false
> MOVE ThirdBoat center-0.9@0.27 2 OutSine WAIT=false
> MOVE FourthBoat center0.7@0.27 2 OutSine WAIT=false
> MOVE FifthBoat center2.3@0.27 2 OutSine WAIT=false
> MOVE SixthBoat center3.9@0.27 2 OutSine WAIT=false
Everybody rows backwards a little. It looks like manners. @rf04
> CLEAR all 0.3
> ACTOR Per POS=Right EXPRESSION=neutral
> SFX Step
> WAIT 0.2
> SFX Step
> ACTOR Ned POS=left-9 EXPRESSION=laugh
> MOVE Ned Left 0.5 OutSine
Ned: Sorry, am I late, there was a boat, so I took it, @rf05
> BGM Home STOP FADE=1
> CLEAR all 0.2
> OBJECT Buoy POSITION=-2.6,-6,0 LOCAL_SCALE=1.5,1.5,1
> ACTOR Boat AS=@FSRowboat POS=center1@0.55 POS_Y=0.3
The boat behind Nedrick has crossed the line. @rf06
> OBJECT Buoy FADE_OUT=0.2
> CLEAR all 0.2
> ACTOR Ned POS=Left EXPRESSION=neutral
> ACTOR Per POS=Right
Per: [e=surprised]You are the first boat home. You have come last. @rf07
Ned: [e=surprised]First, me, are you sure, @rf08
> WAIT 1
> ACTOR Ned POS=closeup
Ned: [e=shy]I've never been early before. @rf09
> WAIT 1
> ACTOR Ned POS=Left
> BGM OneSeat FADE=2
* Congratulate Nedrick @rf10
    > SFX Cheer
    You applaud. Out on the lake, five crews put down their oars to clap, too. @rf11
* Land beside Nedrick @rf12
    It costs you the victory. The quay is still warm from the day. @rf13
Per: [e=smile]Rule 215. Whoever is early for the first time receives a cup. I have just written it. @rf14
> CLEAR all 0.4
> BACKGROUND harbourdawn crossfade 1.2
> ACTOR Boat AS=@FSRowboat POS=center-4.5@0.27 POS_Y=2.1
> ACTOR SecondBoat AS=@FSRowboat POS=center-3@0.27 POS_Y=2.5
> ACTOR ThirdBoat AS=@FSRowboat POS=center-1.5@0.27 POS_Y=2
> ACTOR FourthBoat AS=@FSRowboat POS=center0@0.27 POS_Y=2.4
> ACTOR FifthBoat AS=@FSRowboat POS=center1.5@0.27 POS_Y=2.1
Five boats are still out there. Last year's winner is expected on Thursday. @rf15
