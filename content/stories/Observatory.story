== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND observatory in 1
> UILAYER Dome
> ACTOR @SmallCharAugAcademy POS=center0.5@0.9 POS_Y=2.2
> FLIP_X @SmallCharAugAcademy true
> ACTOR @SmallCharZacAcademy POS=center4@0.9 POS_Y=2.2
There is one telescope, and two people who got here first. @ob01
> CLEAR all 0.2
> ACTOR Zac POS=right9 EXPRESSION=laugh
> ACTOR Aug POS=left-9 EXPRESSION=closed
> MOVE Zac Right 0.6
> CAMERA TARGET_OFFSET=1.2,0 Zoom=112% TIME=0.6
Zac: Sixty-nine! Hold it there, Grandmother is at seventy! @ob02
> MOVE Aug Left 0.6
> CAMERA TARGET_OFFSET=-1.2,0 Zoom=112% TIME=0.6
Aug: Left. More left. There you are. You have been eating. @ob03
> MOVE Zac right-0.4 0.3 WAIT=false
> CAMERA TARGET_OFFSET=1.4,0.6 Zoom=116% TIME=0.4
> MOVE Aug left0.4 0.3 WAIT=false
> CAMERA TARGET_OFFSET=-1.4,0.6 Zoom=116% TIME=0.4
> CAMERA TARGET_OFFSET=1.4,0.6 Zoom=120% Dutch=4 TIME=0.3
> SFX Creak
> CLEAR all 0.2
> BACKGROUND observatorytipped
> CAMERA TARGET_OFFSET=1.6,-4.4 Zoom=150% Dutch=0 TIME=0.5
> SFX Knock
> SCREEN SHAKE Small TIME=0.4
It tips over the railing, and looks into the lake. @ob04
> BGM Home STOP FADE=1
> CAMERA TARGET_OFFSET=0,0 Zoom=100% Dutch=0
> ACTOR Zac POS=left0.6 EXPRESSION=laugh
Zac: [e=laugh]Seventy, seventy-one, seventy-two! Grandmother, I have... @ob05
> CLEAR all 0.2
> BACKGROUND darklamp crossfade 0.8
> CAMERA Zoom=118% TARGET_OFFSET=0,-0.6 TIME=3 WAIT=false
> WAIT 0.8
Zac (off): It's dark. It's below us. And it has a handle. @ob06
You know that shape. There are four hundred and twelve of them, and this is one more. @ob07
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND observatory crossfade 0.5
> ACTOR Aug POS=Left EXPRESSION=closed
> OBJECT Brush POS=Left OFFSET_POSITION=1.6,3,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.2
August has taken the telescope back, and her brush. @ob08
> ACTOR Aug ANIMATION=gesture
Aug: Sit. Sit, I said. Chin up. @ob09
> WAIT 1
Aug: [e=surprised]It sits. @ob10
> CLEAR all 0.3
> OBJECT Brush DESTROY
> BACKGROUND stillmoon crossfade 0.6
> CAMERA Zoom=115% TARGET_OFFSET=0,0 TIME=4 WAIT=false
In four hundred paintings the moon has never sat still. It has too little water left to move in. @ob11
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND observatory crossfade 0.5
> ACTOR Aug POS=Left EXPRESSION=surprised
She puts the brush down. @ob12
> WAIT 1
> ACTOR Aug POS=closeup
Aug: [e=sad]No. Move. Please move. @ob13
> WAIT 1
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
> CLEAR all 0
-> Gallery
== Gallery
> BGM LowWater FADE=2
> BACKGROUND moons
> CAMERA Zoom=200% TARGET_OFFSET=-2.45,5.3
> UILAYER Dome HIDE TIME=0
> UILAYER Gallery TIME=0
> SCREEN FADEOUT TIME=0.8
> CAMERA TARGET_OFFSET=2.45,5.3 TIME=1.4
Her moons hang in a row, each above the lake. Full. Full. @ob14
> CAMERA TARGET_OFFSET=-2.45,-0.9 TIME=1
> CAMERA TARGET_OFFSET=2.45,-0.9 TIME=1.2
Full. Then one step lower. @ob15
> CAMERA TARGET_OFFSET=2.45,-5.8 TIME=1.2
> WAIT 0.4
> CAMERA Zoom=230% TARGET_OFFSET=2.45,-0.9 TIME=1
She dates everything. The first low one is from the night you came. @ob16
> BGM LowWater STOP FADE=1
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND observatory crossfade 0.4
> ACTOR @SmallCharVicAcademy POS=center-3.6@1.1
> ACTOR @SmallCharHlmAcademy POS=center-1.2@1.1
> ACTOR @SmallCharOstAcademy POS=center1.2@1.1
> ACTOR @SmallCharDukAcademy POS=center3.6@1.1
> WAIT 0.6
> FLIP_X @SmallCharHlmAcademy true
> WAIT 1
> FLIP_X @SmallCharVicAcademy true
> FLIP_X @SmallCharOstAcademy true
> FLIP_X @SmallCharDukAcademy true
One head turns. Then all the others. @ob17
> WAIT 1
> CLEAR all 0.3
if $SAVE_Boiler == "told"
    > ACTOR Bas POS=right9 EXPRESSION=neutral
    > MOVE Bas Right 1 OutSine
    Bas: You brought us the thanks. Now find the guest, ask about onions, lay a place. @ob18
else
    > ACTOR Bas POS=right9 EXPRESSION=sad
    > MOVE Bas Right 1 OutSine
    Bas: You knew. I filled your bowl, I sat down, I waited for you to say it. @ob19
    > WAIT 1
> CLEAR all 0.3
> BACKGROUND moons crossfade 0.5
> ACTOR @SmallmonInkMoth POS=left0@1.4 POS_Y=2
> ACTOR SecondMoth AS=@SmallmonInkMoth POS=right9@1.2 POS_Y=3
> SFX Flap
> MOVE SecondMoth right0.6@1.2 1
Ink moths come in at the window. They have smelled the painted water. @ob20
> SFX Ink
> SCREEN SHAKE Small TIME=0.4
> MOVE @SmallmonInkMoth center-0.6@1.4 0.4
> SFX Strike
> SCREEN SHAKE Big TIME=0.5
> MOVE @SmallmonInkMoth left-9@1.4 0.7 WAIT=false
> MOVE SecondMoth right9@1.2 0.8
> CLEAR all 0
You save all four hundred paintings. They are the evidence against you. @ob21
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
-> Watch
== Watch
> BGM Rules FADE=2
> BACKGROUND steps31
> CAMERA Zoom=170% TARGET_OFFSET=2,4
> UILAYER Gallery HIDE TIME=0
> UILAYER Watch TIME=0
> SCREEN FADEOUT TIME=0.8
> CAMERA TARGET_OFFSET=-1.6,-3.6 TIME=4 WAIT=false
Thirty-one steps stand dry. Somebody has to be arrested, and Drexel has a form. @ob22
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND harbour31 crossfade 0.5
> ACTOR Dre POS=left-8 EXPRESSION=neutral
> SFX Step
> MOVE Dre Left 1 OutSine
> ACTOR Dre ANIMATION=nod
Dre: Name: known. Purpose: unknown. Missing: one lake. @ob23
> QUIZ
Dre: Question one of one. Where were you when the lake began to leave? @ob38
* "In a boat." @ob39
* "In bed 412. It was damp." @ob40
* "Where was the lake?" @ob41
Dre: [e=think]Correct. There is no wrong box. I looked for one. @ob42
Dre: [e=think]Witness for the accused: the accused, with a broom. @ob24
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Right EXPRESSION=neutral
    Lin: Innocent. @ob25
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Right EXPRESSION=neutral
    Qui: "It wasn't me," you are about to say, and I have already written it down, with two witnesses and better light. @ob26
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Right EXPRESSION=neutral
    Cas: They looked at you. All of them. @ob27
else
    > ACTOR Wes POS=Right EXPRESSION=worried
    Wes: Four hundred heads turned. I can stand in front, if you like. @ob28
Dre: [e=neutral]Last box. "The accused intends to." Then a line. @ob29
* "I stay." @ob30
    set $SAVE_Trunk = "stay"
    Dre: [e=think]That is shorter than the line. I shall leave the rest blank. It is a good blank. @ob31
* "I could leave." @ob32
    set $SAVE_Trunk = "go"
    Dre: [e=angry]Denied. There is a box for that. I have just crossed out the box. @ob33
> SAVE_VARIABLES
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
> CLEAR all 0
-> Shelf
== Shelf
> UILAYER Watch HIDE TIME=0
> BGM Rules STOP FADE=1
> BACKGROUND dormitory
> CAMERA Zoom=180% TARGET_OFFSET=2.4,2.6
> SCREEN FADEOUT TIME=0.6
if $SAVE_Letter == "kept"
    > OBJECT Letter POSITION=0.4,1.68,0 FADE_IN=0
else
    > OBJECT Receipt POSITION=0.4,1.68,0 FADE_IN=0
if $SAVE_Boiler == "told"
    > OBJECT Dumpling POSITION=1.2,1.68,0 FADE_IN=0
else
    > OBJECT Rivet POSITION=1.2,1.68,0 FADE_IN=0
if $SAVE_Castle == "laurent"
    > OBJECT Feather POSITION=2.1,1.68,0 FADE_IN=0
else
    > OBJECT Crab POSITION=2.1,1.68,0 FADE_IN=0
if $SAVE_Agnes == "write"
    > OBJECT Pen POSITION=3.0,1.68,0 FADE_IN=0
else
    > OBJECT Rubbing POSITION=3.0,1.68,0 FADE_IN=0
if $SAVE_Door == "knock"
    > OBJECT Chip POSITION=3.9,1.68,0 FADE_IN=0
else
    > OBJECT Bowl POSITION=3.9,1.68,0 FADE_IN=0
> WAIT 0.8
> SFX Tap
if $SAVE_Trunk == "stay"
    > OBJECT Cup POSITION=4.6,1.68,0 FADE_IN=0.4
else
    > OBJECT Label POSITION=4.6,1.68,0 FADE_IN=0.4
> WAIT 1.8
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
> OBJECT Letter DESTROY
> OBJECT Receipt DESTROY
> OBJECT Dumpling DESTROY
> OBJECT Rivet DESTROY
> OBJECT Feather DESTROY
> OBJECT Crab DESTROY
> OBJECT Pen DESTROY
> OBJECT Rubbing DESTROY
> OBJECT Chip DESTROY
> OBJECT Bowl DESTROY
> OBJECT Cup DESTROY
> OBJECT Label DESTROY
> CAMERA Zoom=100% TARGET_OFFSET=0,0
-> Cell
== Cell
> BACKGROUND watchhouse
> UILAYER Cell TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Dre POS=Right EXPRESSION=surprised
> SFX Close
She locks the door of the watch house. Then she sees that she is on your side of it. @ob34
> ACTOR Dre EXPRESSION=neutral
> MOVE Dre Center 0.7 OutSine
> MOVE_Y Dre -1.6 TIME=0.5
> OBJECT Sandwich POSITION=-3.5,-3.4,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
> OBJECT Second AS=Sandwich POSITION=3.5,-3.4,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.8
She sits down, and unpacks two sandwiches. @ob35
> WAIT 1.5
> ACTOR Dre POS=closeup
Dre: You are a suspect. Eat. @ob36
> WAIT 1.5
> OBJECT Sandwich DESTROY
> OBJECT Second DESTROY
> TEXT Hide 6
> CLEAR all 0.6
> CAMERA Zoom=170% TARGET_OFFSET=1.6,-4.5 TIME=1.6
> SFX Drop
> OBJECT Print POSITION=1.6,-6.2,0 FADE_IN=1.2
> WAIT 2.5
