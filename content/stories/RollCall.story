== Start
> SCREEN FADEIN TIME=0
> BGM LowWater FADE=2 FADEOUT=1
> BACKGROUND dormitory
> CAMERA Zoom=190% TARGET_OFFSET=2,2.6
if $SAVE_Letter == "kept"
    > OBJECT Letter POSITION=0.35,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Receipt POSITION=0.35,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Boiler == "told"
    > OBJECT Dumpling POSITION=0.98,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Rivet POSITION=0.98,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Castle == "laurent"
    > OBJECT Feather POSITION=1.62,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Crab POSITION=1.62,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Agnes == "write"
    > OBJECT Pen POSITION=2.28,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Rubbing POSITION=2.28,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Door == "knock"
    > OBJECT Chip POSITION=2.92,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Spoon POSITION=2.97,1.68,0 LOCAL_SCALE=0.7,0.7,1
if $SAVE_Trunk == "stay"
    > OBJECT Cup POSITION=3.55,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Label POSITION=3.55,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Pupil == "all"
    > OBJECT Chalk POSITION=4.15,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Ribbon POSITION=4.15,1.68,0 LOCAL_SCALE=0.86,0.86,1
if $SAVE_Lamp != "all"
    > OBJECT Match POSITION=4.78,1.68,0 LOCAL_SCALE=0.86,0.86,1
else
    > OBJECT Candle POSITION=4.78,1.68,0 LOCAL_SCALE=0.86,0.86,1
> SCREEN FADEOUT TIME=1
> CAMERA Zoom=230% TARGET_OFFSET=2.6,2.6 TIME=4 WAIT=false
There is no room left on the shelf above your bed. It began with one damp letter. @rc45
> OBJECT Trunk POSITION=1.9,-5.9,0 LOCAL_SCALE=2.2,2.2,1
> ACTOR @SmallCharDukAcademy POS=center-1.6@1.2
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1.2
Duke has unpacked your trunk. He folded everything, and added a spoon. @rc61
> WAIT 0.6
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CLEAR all 0
> OBJECT Trunk DESTROY
> OBJECT Letter DESTROY
> OBJECT Receipt DESTROY
> OBJECT Dumpling DESTROY
> OBJECT Rivet DESTROY
> OBJECT Feather DESTROY
> OBJECT Crab DESTROY
> OBJECT Pen DESTROY
> OBJECT Rubbing DESTROY
> OBJECT Chip DESTROY
> OBJECT Spoon DESTROY
> OBJECT Cup DESTROY
> OBJECT Label DESTROY
> OBJECT Chalk DESTROY
> OBJECT Ribbon DESTROY
> OBJECT Match DESTROY
> OBJECT Candle DESTROY
> CAMERA Zoom=100% TARGET_OFFSET=0,0
-> Dusk
== Dusk
> BGM RulesStill FADE=2 FADEOUT=1
> BACKGROUND harbourlow
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> UILAYER Names TIME=0
> SCREEN FADEOUT TIME=1
if $SAVE_Pupil == "all"
    > BACKGROUND gathering crossfade 0.8
    Forty-one steps, and no lake. The whole school is there before Percival. He has never been the last. @rc01
    > BACKGROUND harbourlow crossfade 0.6
    > ACTOR Per POS=right9 EXPRESSION=neutral
    > MOVE Per Center 2 InOutSine
else
    > ACTOR Per POS=right9 EXPRESSION=neutral
    > SFX Step
    > MOVE Per Center 2.6 InOutSine
    Forty-one steps, and no lake. Percival comes alone, with the register. Behind him, one after the other, come all the rest. @rc02
    > CLEAR all 0.3
    > BACKGROUND gathering crossfade 1.2
    > WAIT 1.2
    > BACKGROUND harbourlow crossfade 0.6
    > ACTOR Per POS=Center EXPRESSION=neutral
Per: Rule 191, new wording. Whoever is not seen is looked for. @rc03
> WAIT 0.6
Per: [e=shy]I shall need, perhaps, some help with the looking. @rc04
> SFX Page
> OBJECT BookInHand POSITION=0.2,-5.9,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.2
He opens the register, and doesn't begin. @rc05
> OBJECT BookInHand FADE_OUT=0.3
> WAIT 1.5
> SFX Step
> WAIT 0.25
> SFX Step
> WAIT 0.25
> SFX Step
> MOVE Per Right 0.5 WAIT=false
> ACTOR Ned POS=left-9 EXPRESSION=surprised
> MOVE Ned Left 0.5 OutSine
Ned: I'm late, I know, I ran, where are you, which letter, @rc06
Per: We have not begun. You were missing. @rc07
> WAIT 1.5
For once Nedrick has no comma left. @rc08
> CLEAR all 0.5
-> Roll
== Roll
> BACKGROUND harbourlow
> BGM HighWater FADE=3 FADEOUT=1
> ACTOR @SmallCharAbeAcademy POS=center-3.6@1.05 POS_Y=0.2 FADE_IN=0.2
> ACTOR @SmallCharArnAcademy POS=center-1.2@1.05 POS_Y=0.2 FADE_IN=0.4
> ACTOR @SmallCharAshAcademy POS=center1.2@1.05 POS_Y=0.2 FADE_IN=0.6
> ACTOR @SmallCharAugAcademy POS=center3.6@1.05 POS_Y=0.2 FADE_IN=0.8
> SFX Match
> OBJECT Light1 AS=Light POSITION=-4.7,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.4
> OBJECT Light2 AS=Light POSITION=-4.1,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.8
Per (off): Abel. Arnold. Ash. August. Bastian. Bryce. @rc09
For each name somebody says “Here”, and lights a lamp on the shore. @rc10
> SFX Match
> OBJECT Light3 AS=Light POSITION=-3.5,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.4
> OBJECT Light4 AS=Light POSITION=-1.5,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.7
> OBJECT Light5 AS=Light POSITION=-0.95,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=1
> CLEAR all 0.3
> ACTOR Per POS=Right EXPRESSION=neutral
> ACTOR Cas POS=Left EXPRESSION=neutral
Per: Casper. @rc11
> ACTOR Cas ANIMATION=nod
Cas: Here. @rc12
Per: Absent. @rc13
> WAIT 1.5
> ACTOR Per ANIMATION=gesture
> OBJECT Cake POS=Right OFFSET_POSITION=-2.2,3,0 LOCAL_SCALE=1.2,1.2,1 FADE_IN=0.4
He looks up, a little too far to the left, and holds out a plate of cake until somebody takes it. @rc14
> WAIT 1
> OBJECT Cake POS=Left OFFSET_POSITION=0.9,3.2,0
> ACTOR Cas EXPRESSION=smile
> WAIT 1
if $SAVE_Companion == "Cas"
    Cas: [e=smile]That's how he says it. @rc15
> OBJECT Cake FADE_OUT=0.4
> CLEAR all 0.4
> ACTOR @SmallCharHecAcademy POS=center-3.6@1.05 POS_Y=0.2 FADE_IN=0.2
> ACTOR @SmallCharHlmAcademy POS=center-1.2@1.05 POS_Y=0.2 FADE_IN=0.4
> ACTOR @SmallCharJsnAcademy POS=center1.2@1.05 POS_Y=0.2 FADE_IN=0.6
> ACTOR @SmallCharLinAcademy POS=center3.6@1.05 POS_Y=0.2 FADE_IN=0.8
> SFX Match
> OBJECT Light6 AS=Light POSITION=-0.4,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.3
> OBJECT Light7 AS=Light POSITION=0.15,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.6
> OBJECT Light8 AS=Light POSITION=1.85,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.9
> OBJECT Light9 AS=Light POSITION=2.45,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=1.2
Per (off): Hector. He is thinking. Present. Holm. Hubert. Ian. Ivor. Jason. Linden. @rc16
if $SAVE_Companion == "Lin"
    Lin (off): Here. Soup's on. @rc17
> CLEAR all 0.3
> ACTOR @SmallCharRafAcademy POS=center-3.6@1.05 POS_Y=0.2 FADE_IN=0.2
> ACTOR @SmallCharThoAcademy POS=center-1.2@1.05 POS_Y=0.2 FADE_IN=0.4
> ACTOR @SmallCharUlrAcademy POS=center1.2@1.05 POS_Y=0.2 FADE_IN=0.6
> ACTOR @SmallCharZacAcademy POS=center3.6@1.05 POS_Y=0.2 FADE_IN=0.8
> SFX Match
> OBJECT Light10 AS=Light POSITION=3.05,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.4
> OBJECT Light11 AS=Light POSITION=3.65,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.8
Per (off): Quill. Rafael. Thorne. Ulric. Victor. Wesley. Zachary. @rc18
if $SAVE_Companion == "Qui"
    Qui (off): Here. @rc19
    It is the shortest thing that she has ever said. She leaves it as it is. @rc20
else if $SAVE_Companion == "Wes"
    Wes (off): Here. Four hundred and eleven, and you. I'll keep the kettle on. @rc21
> CLEAR all 0.3
> ACTOR Per POS=Center EXPRESSION=neutral
He comes to the last line. It has a number that was not there yesterday. @rc22
> BGM HighWater STOP FADE=1.5
> CLEAR all 0.4
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> OBJECT Light1 DESTROY
> OBJECT Light2 DESTROY
> OBJECT Light3 DESTROY
> OBJECT Light4 DESTROY
> OBJECT Light5 DESTROY
> OBJECT Light6 DESTROY
> OBJECT Light7 DESTROY
> OBJECT Light8 DESTROY
> OBJECT Light9 DESTROY
> OBJECT Light10 DESTROY
> OBJECT Light11 DESTROY
-> Last
== Last
> BACKGROUND lastline
> CAMERA Zoom=118% TARGET_OFFSET=0,0
> UILAYER Names HIDE TIME=0
> SCREEN FADEOUT TIME=0.8
Line 413 is the blot, copied as neatly as he could. @rc23
> WAIT 1.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> OBJECT Light1 AS=Light POSITION=-4.7,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light2 AS=Light POSITION=-4.1,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light3 AS=Light POSITION=-3.5,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light4 AS=Light POSITION=-1.5,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light5 AS=Light POSITION=-0.95,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light6 AS=Light POSITION=-0.4,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light7 AS=Light POSITION=0.15,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light8 AS=Light POSITION=1.85,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light9 AS=Light POSITION=2.45,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light10 AS=Light POSITION=3.05,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> OBJECT Light11 AS=Light POSITION=3.65,-1.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
> BACKGROUND harbourlow crossfade 0.6
> UILAYER Last TIME=0
> ACTOR Per POS=Center EXPRESSION=sad
if $SAVE_Call == "answered"
    Per: I have said this once, to a coat. @rc24
else if $SAVE_Call == "declined"
    Per: I have put this in writing. @rc25
Per: I can't read it. I should like to. You had a letter from there. What does one say? @rc26
> OBJECT BookInHand POSITION=0,-6.4,0 LOCAL_SCALE=3.6,3.6,1 FADE_IN=0.3
He turns the book towards you. @rc27
> WAIT 0.6
> OBJECT BookInHand FADE_OUT=0.5
> CLEAR all 0.5
* “Come in, it is late.” @rc28
    if $SAVE_Lamp == "all"
        > BACKGROUND gatheringlit crossfade 1
        You say it. Then four hundred voices say it after you, not together. @rc29
    else
        > CAMERA Zoom=170% TARGET_OFFSET=0,-1.6 TIME=7 WAIT=false
        You say it, not loudly. Nobody breathes. @rc30
> WAIT 2.5
> SFX Bell VOLUME=0.5
> WAIT 1.2
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.3
> ACTOR Odo POS=Center EXPRESSION=surprised
> FLIP_X Odo true
> ACTOR Odo ANIMATION[Gaze]=left
From the empty lake comes one stroke. Odoric hears it. @rc31
> WAIT 1
> FLIP_X Odo false
> CLEAR all 0.4
> BGM ThirteenBells FADE=3
> OBJECT Light1 FADE_OUT=0.8
> OBJECT Light2 FADE_OUT=0.8
> OBJECT Light3 FADE_OUT=0.8
> OBJECT Light4 FADE_OUT=0.8
> OBJECT Light5 FADE_OUT=0.8
> OBJECT Light6 FADE_OUT=0.8
> OBJECT Light7 FADE_OUT=0.8
> OBJECT Light8 FADE_OUT=0.8
> OBJECT Light9 FADE_OUT=0.8
> OBJECT Light10 FADE_OUT=0.8
> OBJECT Light11 FADE_OUT=0.8
> BACKGROUND steps41 crossfade 0.8
> WAIT 0.6
> SFX Wave
> BACKGROUND steps26 crossfade 0.9
> SFX Wave
> BACKGROUND steps17 crossfade 0.9
> SFX Wave
> BACKGROUND steps10 crossfade 0.9
The water comes up step by step, like somebody who doesn't want to wake the house. @rc32
> SFX Splash
> BACKGROUND highwater crossfade 0.8
> ACTOR @SmallCharWesAcademy POS=center-3.9@1 POS_Y=3.1
> ACTOR @SmallCharQuiAcademy POS=center-1.3@1 POS_Y=3.1
> ACTOR @SmallCharOstAcademy POS=center1.3@1 POS_Y=3.1
> ACTOR @SmallCharLinAcademy POS=center3.9@1 POS_Y=3.1
> OBJECT Tide POSITION=0,-14.7,0 LOCAL_SCALE=20,5.6,1 FADE_IN=0
It goes past the ninth step, up to everybody's knees, and stops at the height of the mark behind your bed. @rc33
> WAIT 1
> OBJECT Tide FADE_OUT=0.3
> CLEAR all 0.3
> OBJECT LetterInHand POSITION=0,-6,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.3
Your letter is wet again. @rc34
> WAIT 0.8
> OBJECT LetterInHand FADE_OUT=0.3
> ACTOR Hec POS=Right EXPRESSION=smile
> SFX Tap
> WAIT 1
> SFX Wave
> OBJECT Chessboard POS=Right OFFSET_POSITION=-4.2,2.8,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.3
Hector makes his move. A small wave brings the answer, and the end of a sentence that he began on the hill. @rc37
Hec: [e=smile]...playing with. Ah. Good evening. @rc46
> OBJECT Chessboard FADE_OUT=0.4
> CLEAR all 0.4
> WAIT 1
> ACTOR @SmallCharWesAcademy POS=center-3.9@1 POS_Y=3.1
> ACTOR @SmallCharQuiAcademy POS=center-1.3@1 POS_Y=3.1
> ACTOR @SmallCharOstAcademy POS=center1.3@1 POS_Y=3.1
> ACTOR @SmallCharLinAcademy POS=center3.9@1 POS_Y=3.1
> OBJECT Tide POSITION=0,-14.7,0 LOCAL_SCALE=20,5.6,1 FADE_IN=0
The water stands there, and waits to be told where to sit. @rc38
* “Class is at nine.” @rc39
    set $SAVE_Tide = "class"
    > OBJECT Tide FADE_OUT=0.3
    > CLEAR all 0.3
    > SFX Wave
    > BACKGROUND harbourdusk crossfade 1.2
    It goes down to the ninth step, at once, and sits up straight. @rc40
* “There is soup.” @rc41
    set $SAVE_Tide = "supper"
    > OBJECT Tide FADE_OUT=0.3
    > CLEAR all 0.3
    > SFX Wave
    > BACKGROUND harbourdusk crossfade 1.2
    > SFX Splash
    It goes down to the ninth step. Then a wave comes back for a bowl. @rc42
> SAVE_VARIABLES
> BGM HighWater FADE=3 FADEOUT=2
> OBJECT Light1 AS=Light POSITION=-4.5,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.2
> OBJECT Light2 AS=Light POSITION=-3.6,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
> OBJECT Light3 AS=Light POSITION=-2.7,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.4
> OBJECT Light4 AS=Light POSITION=-1.8,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.5
> OBJECT Light5 AS=Light POSITION=-0.9,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.6
> OBJECT Light6 AS=Light POSITION=0,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.7
> OBJECT Light7 AS=Light POSITION=0.9,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.8
> OBJECT Light8 AS=Light POSITION=1.8,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.9
> OBJECT Light9 AS=Light POSITION=2.7,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=1.0
> OBJECT Light10 AS=Light POSITION=3.6,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=1.1
> OBJECT Light11 AS=Light POSITION=4.5,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=1.2
Where the water stood, eleven lanterns are left on the quay, trimmed and burning. @rc47
> ACTOR Gar POS=Right EXPRESSION=surprised
Gar: Eleven. @rc48
> WAIT 1
> CLEAR Gar 0.3
> ACTOR Nor POS=Right EXPRESSION=smile
> OBJECT OtherCup POS=Right OFFSET_POSITION=-2.6,3,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.3
By their light Norbert begins to correct every sum since 1871, over a cup of Wesley's tea. @rc54
> OBJECT OtherCup FADE_OUT=0.3
> OBJECT Light1 FADE_OUT=0.3
> OBJECT Light2 FADE_OUT=0.3
> OBJECT Light3 FADE_OUT=0.3
> OBJECT Light4 FADE_OUT=0.3
> OBJECT Light5 FADE_OUT=0.3
> OBJECT Light6 FADE_OUT=0.3
> OBJECT Light7 FADE_OUT=0.3
> OBJECT Light8 FADE_OUT=0.3
> OBJECT Light9 FADE_OUT=0.3
> OBJECT Light10 FADE_OUT=0.3
> OBJECT Light11 FADE_OUT=0.3
> CLEAR all 0.3
> ACTOR Jsn POS=left-8 EXPRESSION=neutral
> MOVE Jsn Left 1.2 OutSine
> OBJECT Shoe1 AS=Shoe POSITION=0,-5,0 FADE_IN=0.2
> OBJECT Shoe2 AS=Shoe POSITION=1.5,-5,0 FADE_IN=0.4
> OBJECT Shoe3 AS=Shoe POSITION=3,-5,0 FADE_IN=0.6
> OBJECT Shoe4 AS=Shoe POSITION=4.5,-5,0 FADE_IN=0.8
Jason has wanted one left shoe for months. He sets down thirty-one of them at the water's edge, and keeps none. @rc35
Jsn: [e=smile]Stairs. @rc36
> OBJECT Shoe1 FADE_OUT=0.3
> OBJECT Shoe2 FADE_OUT=0.3
> OBJECT Shoe3 FADE_OUT=0.3
> OBJECT Shoe4 FADE_OUT=0.3
> CLEAR all 0.3
if $SAVE_Niklas == "tell"
    > ACTOR Nik POS=center2.2 EXPRESSION=worried
    > ACTOR Cas POS=center-2.2 EXPRESSION=neutral FADE_IN=0.6
    Niklas turns to the whole school. Casper stands next to him. @rc55
    Nik: [e=worried]I knew who it was. It sat at my fire every night, and I told none of you. @rc56
    > WAIT 2
    Wes (off): Where did it sit? @rc57
    > ACTOR Nik EXPRESSION=surprised
    > WAIT 1
else
    > ACTOR @SmallCharNikAcademy POS=right9@1.3 POS_Y=3.4
    > OBJECT Tide POSITION=0,-14.6,0 LOCAL_SCALE=20,5.6,1 FADE_IN=0.6
    > SFX Step
    > MOVE @SmallCharNikAcademy center0@1.3 1.8 InOutSine
    > SFX Splash VOLUME=0.4
    Niklas goes down the last steps, until his shoes are in the water. @rc58
    > OBJECT Tide FADE_OUT=0.3
    > CLEAR all 0.3
    > ACTOR Nik POS=Center EXPRESSION=shy
    Nik: [e=shy]I never asked you anything. Was it warm enough, by the fire? @rc59
    > CLEAR all 0.4
    > ACTOR @SmallCharNikAcademy POS=center0@1.3 POS_Y=3.4
    > OBJECT Tide POSITION=0,-14.6,0 LOCAL_SCALE=20,5.6,1 FADE_IN=0.3
    > SFX Wave
    > WAIT 1
    > OBJECT Tide POSITION=0,-14.15,0
    The water comes up round his ankles, and stays. @rc60
    > WAIT 1
    > OBJECT Tide FADE_OUT=0.3
> CLEAR all 0.3
> SFX Tap
> OBJECT Chair POSITION=-3.6,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
> WAIT 0.3
> SFX Tap
> OBJECT WetChair POSITION=-1.5,-4.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
> ACTOR Nik POS=right-0.3 EXPRESSION=shy
Niklas sets two chairs at the water's edge. You reach for the dry one, and look at him. @rc49
Nik: [e=smile]The other is taken, as I told you on your first night, and I have been meaning to add ever since that this one is yours. @rc50
> WAIT 1
> SCREEN FADEIN TIME=0.4
> WAIT 0.4
> OBJECT Chair DESTROY
> OBJECT WetChair DESTROY
> CLEAR all 0
> BACKGROUND lake
> CAMERA Zoom=200% TARGET_OFFSET=2.2,0.5
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=240% TARGET_OFFSET=2.5,0.6 TIME=4 WAIT=false
Up at the house Wesley hangs the new lamp beside yours, and counts. @rc51
Wes (off): Four hundred and thirteen up here. Four hundred and thirteen in the water. @rc52
> WAIT 1
Wes (off): There. That's everybody home. @rc53
> WAIT 1
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND harbourdusk
> SCREEN FADEOUT TIME=0.5
> ACTOR Per POS=right9 EXPRESSION=neutral
> MOVE Per Center 1.6 OutSine
> OBJECT PenInHand POSITION=2.3,-6,0 LOCAL_SCALE=1.6,1.6,1 FADE_IN=0.3
Percival takes the register back, and uncaps his pen. @rc43
> OBJECT PenInHand FADE_OUT=0.3
> WAIT 1
> CLEAR all 0.4
> UILAYER Last HIDE TIME=0
> BACKGROUND lastline crossfade 0.8
> CAMERA Zoom=118% TARGET_OFFSET=0,0 TIME=4 WAIT=false
> SFX Page
> WAIT 1.5
Per (off): Present. @rc44
> SFX Drop
> BACKGROUND present crossfade 1.5
> WAIT 2
