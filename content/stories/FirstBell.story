== Start
if $SAVE_Companion == ""
    set $SAVE_Companion = "Wes"
> BGM LowWater FADE=2 FADEOUT=1
> BACKGROUND invitation4 in 0.8
At dusk your letter has a new line. @fb95
> CAMERA Zoom=112% TARGET_OFFSET=0,0.6 TIME=2.5 WAIT=false
if $SAVE_Supper == "asked"
    “Nobody has asked me that since spring.” @fb96
else
    “Good. Soup comes first.” @fb97
> SFX Drop
> BACKGROUND invitation5 crossfade 0.5
> CAMERA Zoom=112% TARGET_OFFSET=0,-2.6 TIME=1.2 WAIT=false
Below it: “This sheet is full.” @fb98
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
-> Stairs
== Stairs
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND staircase
> CAMERA Zoom=170% TARGET_OFFSET=0,-5
> UILAYER Stairs TIME=0
> SCREEN FADEOUT TIME=0.8
> CAMERA TARGET_OFFSET=0,4.5 TIME=5 WAIT=false
Ian (off): This is the staircase. Fourteen steps on Mondays. Hold the rail. @fb01
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.6
> ACTOR Ian POS=right EXPRESSION=shy
Ian: It isn't much of a tour. I have been looking forward to it all week. @fb02
> UILAYER Stairs HIDE TIME=0
> BACKGROUND corridor crossfade 0.4
> UILAYER Tour TIME=0
> ACTOR Ian POS=right EXPRESSION=shy
> ACTOR Col POS=left EXPRESSION=neutral
Col: The subject looks forward to a staircase. @fb03
Ian: [e=neutral]Colby is in a committee. It is about me. @fb04
Col: [e=smile]We meet on Tuesdays. He makes the sandwiches. @fb05
> BGM Home STOP FADE=0.8
> CLEAR all 0.3
> CAMERA Zoom=270% TARGET_OFFSET=0,0.2 TIME=3 WAIT=false
At the end of the corridor is a green door. @fb06
> SFX Drop
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
> ACTOR Ian POS=right EXPRESSION=worried
Ian: We don't. @fb07
You wait for the rest of the sentence. That was all of it. @fb08
> ACTOR Col POS=left EXPRESSION=smug
Col: [e=smug]Behind it is a room, four steps by five, or five by four, with a desk that I am fairly sure of. @fb09
Ian: [e=surprised]You have never been in there. @fb10
Col: No. The map needed a room. @fb11
> MOVE Ian right9 0.8 WAIT=false
> MOVE Col right9 1.1
> CLEAR all 0
> SFX Step
All three of you walk on, faster. @fb99
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
-> Register
== Register
> BACKGROUND commonroom
> SFX Fire LOOP IN=1.5 OUT=1
> BGM Rules FADE=2 FADEOUT=1
> UILAYER Tour HIDE TIME=0
> UILAYER Register TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Cas POS=center-3.1@0.84 COLOR_MULTIPLY=#4a4870 EXPRESSION=neutral
> ACTOR Per POS=right0.5@0.94 EXPRESSION=neutral
Per: You are the new one. Stand there, please. No. There. Thank you. @fb12
Per: This is the register. One line, one name, one lamp. Four hundred and twelve times. @fb13
> SFX Page
Per: First, those who live here. Casper. @fb14
if $SAVE_Companion == "Cas"
    You nod to Casper. Percival turns round, to see to whom. @fb105
Cas: Here. @fb15
Per: Absent. @fb16
> CAMERA Zoom=175% TARGET_OFFSET=-2.4,-1 TIME=0.8
Cas: I'm in the armchair. @fb17
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.4
Per: The armchair is present. You have been absent since spring. I have it in ink. @fb18
* Point at Casper @fb19
    Per: [e=surprised]I see a cat. It is sitting rather high. @fb20
    Cas: [e=smile]It's all right. Absent people get seconds. @fb21
* Sit down next to Casper @fb22
    Per: [e=worried]Please do not lean on absent people. @fb23
    Cas: [e=shy]There's room. @fb24
> SFX Page
Per: [e=neutral]Now you. One line is free. Number four hundred and twelve. @fb25
> CLEAR all 0.2
> UILAYER Register HIDE TIME=0
> BACKGROUND page crossfade 0.4
> CAMERA Zoom=140% TARGET_OFFSET=-0.5,-1 TIME=1.6 WAIT=false
> SFX Drop
A drop falls from the page. @fb26
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.4 WAIT=false
> BACKGROUND commonroom crossfade 0.4
> UILAYER Register TIME=0
> ACTOR Per POS=closeup EXPRESSION=worried
Per: [e=worried]It is wet. It was wet in spring, too. I have blotted it nine times. @fb27
> ACTOR Per POS=right0.5@0.94
> ACTOR Cas POS=center-3.1@0.84 COLOR_MULTIPLY=#4a4870 EXPRESSION=neutral
> ACTOR Wes POS=left-8@0.9 EXPRESSION=smile
> MOVE Wes center0.1@0.9 1.2 OutSine WAIT=false
> ACTOR Cas COLOR_MULTIPLY=CLEAR
Wes: Four hundred and twelve? That's the lamp that was dark. @fb28
Per: [e=smug]Naturally. Rule 191. Whoever is neither seen nor paid for is struck off. @fb29
Cas: I'm paid for. @fb30
Wes: [e=neutral]Who was it? @fb31
> BGM Rules STOP FADE=1
Per: [e=neutral]I could not read the name. @fb32
> WAIT 1
Wes: [e=worried]You crossed out somebody you couldn't read. @fb33
Per: I crossed them out very neatly. @fb34
> WAIT 1
> ACTOR Wes POS=closeup EXPRESSION=sad
Wes: [e=sad]I kept the kettle on all spring. In case. @fb35
> WAIT 1.5
> ACTOR Wes POS=center0.1@0.9
Per: [e=sad]I did not know that. @fb36
> SFX Open
> ACTOR Ned POS=left-9@0.9 EXPRESSION=laugh
> MOVE Ned left-0.2@0.9 0.5 OutSine
Ned: Am I late, I'm late, what for, don't tell me, hello, @fb37
> BGM Rules FADE=2
Per: [e=closed]For the roll. You are always late. That is how I know you are here. @fb38
Ned: [e=surprised]So if I came on time, you'd cross me out? @fb39
> WAIT 1
Per: [e=worried]I shall look at the wording. @fb40
> MOVE Ned right9@0.9 0.7
> CLEAR Ned 0
> ACTOR Per
Per: [e=neutral]Your invitation, please. It belongs in the file. @fb41
> OBJECT OfferedLetter POSITION=1.6,-7.2,0 LOCAL_SCALE=2,2,1 FADE_IN=0.3
You take out the letter. The cat sits up. @fb42
Wes: [e=neutral]That's still damp. You came in a boat, not under one. @fb43
Cas: The cat likes it. The cat only likes fish. @fb44
* Hand over the letter @fb45
    set $SAVE_Letter = "given"
    Per: [e=smile]Thank you. It will be safe here. It will also be flat. @fb46
    > SFX Page
    > OBJECT OfferedLetter FADE_OUT=0.2
    > CLEAR all 0.2
    > UILAYER Register HIDE TIME=0
    > BACKGROUND page crossfade 0.4
    > OBJECT LetterInHand POSITION=0.4,-3.6,0 LOCAL_SCALE=2.9,2.9,1
    He lays it on line 412. @fb47
    > OBJECT LetterInHand FADE_OUT=0.4
    > BACKGROUND commonroom crossfade 0.4
    > UILAYER Register TIME=0
    > ACTOR Per POS=closeup
    Per: [e=surprised]Curious. The stain fits. @fb48
* “I would like to keep it.” @fb49
    set $SAVE_Letter = "kept"
    Per: [e=closed]Then I write “Letter seen”. I have seen it. From here. @fb50
    Wes: [e=smile]Hang it by your lamp tonight. It may dry. @fb51
    Cas: It won't. @fb52
> SAVE_VARIABLES
> BGM Rules STOP FADE=1
> OBJECT OfferedLetter FADE_OUT=0.3
> CLEAR all 0.3
> UILAYER Register HIDE TIME=0
> BACKGROUND page crossfade 0.6
> CAMERA Zoom=112% TARGET_OFFSET=-0.4,0 TIME=2.5 WAIT=false
The pen comes down. @fb100
> SFX Page
> BACKGROUND pagewritten crossfade 1
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND commonroom crossfade 0.5
> UILAYER Register TIME=0
> ACTOR Per POS=Right EXPRESSION=smile
Per: [e=smile]There. You have a line, a lamp and a bed. Try to be seen. @fb53
> SFX Close
> MOVE Per right9 1.2
> CLEAR Per 0
> OBJECT Book POSITION=0.5,-6.1,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
He leaves. The register stays open by the fire. @fb54
> ACTOR Ned POS=right9 EXPRESSION=smile
> MOVE Ned Right 0.5 OutSine
Ned: [e=smile]He means it kindly, that took him three drafts, is that soup, @fb55
> MOVE Ned left-9 0.6
> CLEAR Ned 0
> ACTOR Wes POS=Left EXPRESSION=smile
Wes: [e=smile]Supper, FirstName. You go first. I count better from behind. @fb56
> ACTOR Cas POS=Right EXPRESSION=surprised
Cas: The wet spot has moved. @fb57
Wes: [e=surprised]Moved where? @fb58
> ACTOR Cas POS=closeup
Cas: [e=smile]Over. It made room for your name. @fb59
> OBJECT Book FADE_OUT=0.3
> CLEAR all 0.3
> UILAYER Register HIDE TIME=0
> BACKGROUND pagewritten crossfade 0.6
> BGM LowWater FADE=3 FADEOUT=1
The page dries round the new ink, and nowhere else. @fb60
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
-> Bed
== Bed
> SFX Fire STOP OUT=1
> BACKGROUND dormitory
> BGM Home FADE=2 FADEOUT=1
> UILAYER Bed TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Dov POS=left-8 EXPRESSION=smile
> MOVE Dov Left 1.2 OutSine
> SFX Tap
> OBJECT Trunk POSITION=2.2,-5.9,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.2
Dov: Here's your trunk. And thirty-four. @fb61
You look at him. @fb62
Dov: Your neck. I measure by eye. You'll have the scarf by Friday. @fb63
Something sneezes under bed 412, which is made, though damp. @fb64
> OBJECT Trunk FADE_OUT=0.2
> CLEAR all 0.2
> CAMERA Zoom=260% TARGET_OFFSET=1.5,-4.6 TIME=1.2
> BACKGROUND underbed crossfade 0.4
> CAMERA Zoom=120% TARGET_OFFSET=0,0 TIME=0.5
Dov (off): Dust bunnies. Nine, and shy. You take the lantern, I'll take the broom. @fb65
> SFX Strike
> SCREEN SHAKE Big TIME=0.5
> OBJECT Dust
> WAIT 0.4
> SFX Strike
> SCREEN SHAKE Small TIME=0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND dormitory crossfade 0.5
> OBJECT Dust FADE_OUT=1
> ACTOR Dust1 AS=@SmallmonDustbunny POS=center-4.4@0.5 POS_Y=2.6
> ACTOR Dust2 AS=@SmallmonDustbunny POS=center-3.25@0.5 POS_Y=2.6
> ACTOR Dust3 AS=@SmallmonDustbunny POS=center-2.1@0.5 POS_Y=2.6
> ACTOR Dust4 AS=@SmallmonDustbunny POS=center-0.95@0.5 POS_Y=2.6
> ACTOR Dust5 AS=@SmallmonDustbunny POS=center0.2@0.5 POS_Y=2.6
> ACTOR Dust6 AS=@SmallmonDustbunny POS=center1.35@0.5 POS_Y=2.6
> ACTOR Dust7 AS=@SmallmonDustbunny POS=center2.5@0.5 POS_Y=2.6
> ACTOR Dust8 AS=@SmallmonDustbunny POS=center3.65@0.5 POS_Y=2.6
> ACTOR Dust9 AS=@SmallmonDustbunny POS=center4.8@0.5 POS_Y=2.6
> MOVE Dust1 center-26.4@0.5 20 WAIT=false
> MOVE Dust2 center-25.25@0.5 20 WAIT=false
> MOVE Dust3 center-24.1@0.5 20 WAIT=false
> MOVE Dust4 center-22.95@0.5 20 WAIT=false
> MOVE Dust5 center-21.8@0.5 20 WAIT=false
> MOVE Dust6 center-20.65@0.5 20 WAIT=false
> MOVE Dust7 center-19.5@0.5 20 WAIT=false
> MOVE Dust8 center-18.35@0.5 20 WAIT=false
> MOVE Dust9 center-17.2@0.5 20 WAIT=false
They leave in single file, without looking at anyone. @fb66
> CLEAR all 0.2
> BGM Home STOP FADE=1
> CAMERA Zoom=230% TARGET_OFFSET=3,-3 TIME=0.5
> CAMERA TARGET_OFFSET=-3.2,-2.4 TIME=3 WAIT=false
Behind the bed a tidemark runs along the wall, at the height of your knee. @fb67
> SFX Drop
> WAIT 0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
> ACTOR Dov POS=Right EXPRESSION=worried
With a look at the mark, Dov hangs your coat on a higher hook. @fb68
if $SAVE_Letter == "kept"
    > OBJECT Letter POSITION=0.4,1.68,0 FADE_IN=0.4
    You stand the letter on the shelf above the bed. It drips on your pillow. @fb101
else
    > OBJECT Receipt POSITION=0.4,1.68,0 FADE_IN=0.4
    You stand Percival's receipt on the shelf above the bed: “One letter, damp.” @fb102
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CLEAR all 0
> OBJECT Letter DESTROY
> OBJECT Receipt DESTROY
-> Dawn
== Dawn
> BACKGROUND steps10dawn
> BGM Lake FADE=2 FADEOUT=1 VOLUME=0.8
> CAMERA Zoom=150% TARGET_OFFSET=2,3
> UILAYER Bed HIDE TIME=0
> UILAYER Dawn TIME=0
> SCREEN FADEOUT TIME=0.8
> SFX Step
> CAMERA TARGET_OFFSET=-1,-2 TIME=1.6
Gar (off): Ten. @fb69
He goes down to the water and counts the steps again. @fb70
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbourdawn crossfade 0.6
> ACTOR Gar POS=Right EXPRESSION=worried
Gar: [e=worried]Ten. It's nine. It's always nine. @fb71
> ACTOR Cas POS=Left EXPRESSION=neutral ANIMATION[Gaze]=left
Casper's cat watches the lake the way one watches a door. @fb72
if $SAVE_Companion == "Lin"
    > ACTOR Gar POS=hide
    > ACTOR Lin POS=Right EXPRESSION=neutral
    Lin: Breakfast. @fb103
else if $SAVE_Companion == "Qui"
    > ACTOR Gar POS=hide
    > ACTOR Qui POS=Right EXPRESSION=smile
    Qui: “Ten,” he said, and the lake, I would have added, pretended not to have heard. @fb104
You ask Casper about your lamp. @fb73
> WAIT 1
> ACTOR Cas POS=closeup
Cas: That was my neighbour's lamp. Bring a towel. @fb74
> WAIT 1.5
