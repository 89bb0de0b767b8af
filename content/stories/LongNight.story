== Start
> BGM FortyOneSteps FADE=2 FADEOUT=1
> BACKGROUND harbourdry in 1
> UILAYER Everybody
> ACTOR Wes POS=Left EXPRESSION=worried
Forty-one steps, and then mud. Wesley has always brought everybody home. Tonight he leads everybody out. @ln01
> ACTOR Wes ANIMATION=gesture
Wes: Everything that shines, please. Lamps, spoons. I'll carry what you can't. @ln02
> CLEAR all 0.3
> BACKGROUND procession
> CAMERA Zoom=280% TARGET_OFFSET=3.6,4.6
> SFX Step
> CAMERA TARGET_OFFSET=-3,-6.6 TIME=6 WAIT=false
They go down with lamps, and with spoons, and with the tuba. @ln03
> SFX Step
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> UILAYER Everybody HIDE TIME=0
> BACKGROUND academy crossfade 0.6
> CAMERA Zoom=116% TARGET_OFFSET=0,1 TIME=7 WAIT=false
> SFX Step
> WAIT 0.4
> SFX Step
> BACKGROUND academylate crossfade 1
> SFX Step
> WAIT 0.6
> SFX Step
> BACKGROUND academydark crossfade 1
Wes (off): Four hundred and twelve, all dark. I have never counted them this way. @ln41
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND harbourdark crossfade 0.8
> UILAYER Everybody
if $SAVE_Castle == "laurent"
    > ACTOR Lau POS=left-8 EXPRESSION=smile
    > MOVE Lau Left 1.2 OutSine
    > OBJECT LanternInHand POS=Left OFFSET_POSITION=1.9,3,0 LOCAL_SCALE=3.2,3.2,1 FADE_IN=0.3
    Lau: Allow me your lantern. You lit my hall once, and the staircase behind it, and the little door that nobody uses. @ln04
else
    > ACTOR Jsn POS=left-8 EXPRESSION=neutral
    > MOVE Jsn Left 1.2 OutSine
    > OBJECT LanternInHand POS=Left OFFSET_POSITION=1.9,3,0 LOCAL_SCALE=3.2,3.2,1 FADE_IN=0.3
    > OBJECT CrabInHand POS=Left OFFSET_POSITION=1.7,5.4,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.3
    Jsn: I've got your lantern. And the crab. It wanted to see. @ln05
> OBJECT LanternInHand DESTROY
> OBJECT CrabInHand DESTROY
> ACTOR Wes POS=Right EXPRESSION=smile
if $SAVE_Trunk == "go"
    > OBJECT LabelInHand POS=Right OFFSET_POSITION=-2.6,3,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.4
    Wes: One trunk, hidden. I put a label on it, in case you need it. @ln06
else
    > OBJECT CupInHand POS=Right OFFSET_POSITION=-2.6,3,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.4
    Wes: One cup, still warm. You said you'd stay, so I didn't let it go cold. @ln07
if $SAVE_Cup == "asked"
    Wes: Four hundred and eleven people. I have asked them all by now. I can ask one more, down there. @ln46
else if $SAVE_Cup == "slow"
    Wes: Forty-one steps. I'll walk slowly, the way you drink tea. @ln47
> BGM FortyOneSteps STOP FADE=1
> OBJECT LabelInHand DESTROY
> OBJECT CupInHand DESTROY
> CLEAR all 0.3
> SFX Page
if $SAVE_Letter == "given"
    > ACTOR Per POS=Center EXPRESSION=surprised
    > OBJECT DryLetter POSITION=1,-6,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.4
    Percival has brought the register. At line 412, something rustles. It is your letter. @ln08
else
    > OBJECT DryLetter POSITION=0,-6,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.4
    Something rustles in your pocket. It is your letter. @ln09
> CLEAR all 0.3
> TEXT STYLE=Letter
There is a bed free.<br>Come in, it is late. @ln42
> TEXT STYLE=default
> OBJECT DryLetter POSITION=0,-6,0 LOCAL_SCALE=2.6,2.6,1
It is dry. @ln10
> WAIT 1.4
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
-> Street
== Street
> BGM Lake FADE=3
> OBJECT DryLetter DESTROY
> BACKGROUND lakefloor
> CAMERA Zoom=210% TARGET_OFFSET=-2.8,-4.2
> UILAYER Everybody HIDE TIME=0
> UILAYER Street TIME=0
> SCREEN FADEOUT TIME=1
> CAMERA Zoom=180% TARGET_OFFSET=-2.4,-3.6 TIME=6 WAIT=false
At the bottom of the lake there is a street. It has house numbers, and weed in the window boxes. @ln11
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> BACKGROUND darklamp crossfade 0.8
> CAMERA Zoom=118% TARGET_OFFSET=0,-0.6 TIME=3 WAIT=false
At its end lies a puddle, and in the puddle a lamp. Nobody has ever lit it, so it takes whatever light comes near. @ln12
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND lakefloor crossfade 0.5
> ACTOR Nor POS=Right EXPRESSION=neutral
Nor: Lights: ninety. Eighty... No. @ln13
> ACTOR Nor ANIMATION=sigh
> OBJECT Penny POS=Right OFFSET_POSITION=-2,2.9,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.4
He stops counting. He takes a penny out of his shoe. @ln14
> OBJECT Penny DESTROY
> BGM Lake STOP FADE=0.6
> CLEAR all 0.3
> WAIT 0.6
> SFX Coin
> BACKGROUND penny crossfade 0.6
> CAMERA Zoom=135% TARGET_OFFSET=0,0.3 TIME=3 WAIT=false
He lays it on the stones. @ln15
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND lakefloor crossfade 0.5
> ACTOR Nor POS=closeup EXPRESSION=sad
Nor: [e=sad]Paid, in 1871. I found it in spring. One penny too many. @ln16
Nor: Every sum since would have been wrong. So I said nothing. @ln43
> CLEAR all 0.4
> BACKGROUND gatesshut crossfade 0.8
The puddle has nowhere to be. Laurent has, for the first time, a dry castle. @ln17
> ACTOR Lau POS=left-8 EXPRESSION=neutral
> MOVE Lau Left 1.4 InOutSine
if $SAVE_Castle == "laurent"
    Lau: [e=smile]You rowed me out to a weathercock. Below it there was a roof, below that a landing, and below that, as it turns out, a house. @ln44
else
    Lau: Nobody rowed me out, that evening. So I waited on the shore, and the house came to me, room by room. @ln45
Lau: Tonight I crossed my ballroom, from the north door to the south door, as people do in houses. I did it twice. @ln18
> WAIT 1
> ACTOR Lau POS=closeup
Lau: [e=sad]Open the gates. It may have the ballroom. @ln19
> CLEAR all 0.4
> SFX Creak
> BACKGROUND gatesopen crossfade 1.4
> SFX Wave
> CAMERA Zoom=150% TARGET_OFFSET=0,-2 TIME=1.6
> WAIT 0.4
> BGM Battle FADE=1
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND lakefloor crossfade 0.4
> ACTOR @SmallmonDarklamp POS=center0@1.7
> SFX Gloom
> SCREEN SHAKE Big TIME=0.6
The lamp doesn't believe it. It takes the light out of the spoons, the tuba and forty lanterns. @ln20
> SFX Strike
> SCREEN SHAKE Small TIME=0.4
> MOVE @SmallmonDarklamp left-0.6@1.7 0.3
> SFX Blast
> SCREEN SHAKE Big TIME=0.5
> MOVE @SmallmonDarklamp center0@1.8 0.4
> BGM Battle STOP FADE=0.4
> SCREEN FADEIN TIME=0.3
> CLEAR all 0
> WAIT 0.8
-> Dark
== Dark
> BACKGROUND darklamp
> SCREEN FADEOUT TIME=1.2
Then it takes yours. It is very dark. You put your hand into your pocket. @ln21
> WAIT 1
if $SAVE_Companion == "Lin"
    > SFX Tap
    > OBJECT Gift AS=Spoon POSITION=0,-6,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.6
    A spoon. It still holds the last bit of light, the way it would hold soup. @ln22
    Lin (off): Careful. Full. @ln23
else if $SAVE_Companion == "Qui"
    > SFX Page
    > OBJECT Gift AS=Pencil POSITION=0,-6,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.6
    > OBJECT Number413 POSITION=0.1,-1.4,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.9
    A pencil. You can't see the lamp, so you write on the glass by feel: 413. @ln24
    Qui (off): "A number," I would have written, but you have written it yourself, and I am not changing a thing. @ln25
else if $SAVE_Companion == "Cas"
    > SFX Bell VOLUME=0.4
    > OBJECT Gift AS=SmallBell POSITION=0,-6,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.6
    The cat's bell. People look up. Then they come nearer. @ln26
    Cas (off): It works for us, too. @ln27
else
    > SFX Match
    > OBJECT Gift AS=Flame POSITION=0,-6,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.6
    A match. Wesley had two of them, and kept them dry since spring. @ln28
    Wes (off): One match. That's enough for one lamp. @ln29
> OBJECT Gift DESTROY
> OBJECT Number413 DESTROY
> CAMERA Zoom=150% TARGET_OFFSET=0,-0.6 TIME=3 WAIT=false
Nobody has ever asked the lamp. It holds still. @ln30
* Light it from mine @ln31
    set $SAVE_Lamp = "mine"
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > SFX Match
    > OBJECT Flame1 AS=Light POSITION=0,-6.4,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.5
    You share your flame. You have as much of it as before. @ln32
* Light it from everyone's @ln33
    set $SAVE_Lamp = "all"
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > SFX Match
    > OBJECT Flame1 AS=Light POSITION=-4.5,-3.6,0 LOCAL_SCALE=1.8,1.8,1 FADE_IN=0.3
    > OBJECT Flame2 AS=Light POSITION=-3.9,-5,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.5
    > SFX Match
    > OBJECT Flame3 AS=Light POSITION=-2.7,-6.1,0 LOCAL_SCALE=2,2,1 FADE_IN=0.7
    > OBJECT Flame4 AS=Light POSITION=2.7,-6.1,0 LOCAL_SCALE=2,2,1 FADE_IN=0.9
    > SFX Match
    > OBJECT Flame5 AS=Light POSITION=3.9,-5,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=1.1
    > OBJECT Flame6 AS=Light POSITION=4.5,-3.6,0 LOCAL_SCALE=1.8,1.8,1 FADE_IN=1.3
    The flame goes from hand to hand, past people who have not spoken since the fountain. @ln34
> SAVE_VARIABLES
> BGM HighWater FADE=3
> BACKGROUND goldlamp crossfade 2
> CAMERA Zoom=114% TARGET_OFFSET=0,-0.6 TIME=4 WAIT=false
It turns gold. @ln35
> WAIT 2
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> OBJECT Flame1 DESTROY
> OBJECT Flame2 DESTROY
> OBJECT Flame3 DESTROY
> OBJECT Flame4 DESTROY
> OBJECT Flame5 DESTROY
> OBJECT Flame6 DESTROY
> BACKGROUND lakefloorbare crossfade 1
Once you can see again, the puddle is gone. @ln36
> SCREEN FADEIN TIME=0.8
> WAIT 0.4
-> Midnight
== Midnight
> BGM HighWater STOP FADE=1
> BACKGROUND lakefloorbare
> CAMERA Zoom=160% TARGET_OFFSET=2,4
> UILAYER Street HIDE TIME=0
> UILAYER Midnight TIME=0
> SCREEN FADEOUT TIME=0.8
Midnight, from far above. @ln37
> CAMERA Zoom=210% TARGET_OFFSET=3,6 TIME=9 EASE=InOutSine WAIT=false
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.6
> SFX Bell VOLUME=0.6
> WAIT 0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1.5
> ACTOR @SmallCharEmiAcademy POS=center-3.3@0.72 POS_Y=3
> ACTOR @SmallCharOthAcademy POS=center-0.8@0.72 POS_Y=3.1
> ACTOR @SmallCharDukAcademy POS=center1.8@0.72 POS_Y=3
> ACTOR @SmallCharNorAcademy POS=center-4.2@1 POS_Y=1.4
> ACTOR @SmallCharWesAcademy POS=center-2@1.1 POS_Y=0.9
> ACTOR @SmallCharLauAcademy POS=center0.9@1 POS_Y=1.5
> ACTOR @SmallCharJsnAcademy POS=center3.5@1.15 POS_Y=0.8
Twelve. Everybody looks to where the lake was. @ln38
> WAIT 2.5
> CLEAR all 0.5
> SFX Step
> ACTOR Odo POS=right9 EXPRESSION=neutral
> MOVE Odo Center 1.8 InOutSine
Odoric comes down forty-one steps. For the first time he doesn't shout. @ln39
> WAIT 1.5
> ACTOR Odo POS=closeup
Odo: [e=sad]I never heard the thirteenth. Now I hear it missing. @ln40
> WAIT 2
