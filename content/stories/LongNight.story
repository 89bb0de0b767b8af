== Start
> BGM FortyOneSteps FADE=2 FADEOUT=1
> BACKGROUND harbourdry in 1
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> UILAYER Everybody
> ACTOR Wes POS=Left EXPRESSION=worried
Forty-one steps, and then mud. Wesley, who has always brought everybody home, is leading everybody out. @ln01
> ACTOR Wes ANIMATION=gesture
Wes: Somebody is sitting down there in the dark. Bring everything that shines, please. I'll carry what you can't. @ln02
> CLEAR all 0.3
> BACKGROUND procession
> CAMERA Zoom=280% TARGET_OFFSET=3.6,4.6
> SFX Step
> CAMERA TARGET_OFFSET=-3,-6.6 TIME=6 WAIT=false
They go down with lamps, and with spoons, and with the tuba. @ln03
Percival has been told whom he crossed out. Since then he has corrected nobody. @ln60
> SFX Step
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> UILAYER Everybody HIDE TIME=0
> SFX Wind STOP OUT=1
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
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbourdark crossfade 0.8
> UILAYER Everybody
if $SAVE_Castle == "laurent"
    > ACTOR Lau POS=left-8 EXPRESSION=smile
    > MOVE Lau Left 1.2 OutSine
    > OBJECT LanternInHand POS=Left OFFSET_POSITION=1.9,3.6,0 LOCAL_SCALE=3.2,3.2,1 FADE_IN=0.3
    Lau: Allow me your lantern. There is a hall down there, and a staircase behind it, and a little door that nobody uses. @ln04
else
    > ACTOR Jsn POS=left-8 EXPRESSION=neutral
    > MOVE Jsn Left 1.2 OutSine
    > OBJECT LanternInHand POS=Left OFFSET_POSITION=1.9,3.6,0 LOCAL_SCALE=3.2,3.2,1 FADE_IN=0.3
    > OBJECT CrabInHand POS=Left OFFSET_POSITION=1.7,6,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.3
    Jsn: I've got your lantern. And the crab. It wanted to see. @ln05
> OBJECT LanternInHand FADE_OUT=0.3
> OBJECT CrabInHand FADE_OUT=0.3
> ACTOR Wes POS=Right EXPRESSION=smile
if $SAVE_Trunk != "stay"
    > OBJECT LabelInHand POS=Right OFFSET_POSITION=-2.6,3.5,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.4
    Wes: One trunk, hidden. I put a label on it, in case you need it. @ln06
else
    > OBJECT CupInHand POS=Right OFFSET_POSITION=-2.6,3.5,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.4
    Wes: One cup, still warm. You said you'd stay, so I didn't let it go cold. @ln07
if $SAVE_Cup == "asked"
    Wes: You asked me whose cup it was. I have asked everybody since. There is one left to ask. @ln46
else if $SAVE_Cup == "slow"
    Wes: Forty-one steps. I'll walk slowly, the way you drink tea. @ln47
> BGM FortyOneSteps STOP FADE=1
> OBJECT LabelInHand FADE_OUT=0.3
> OBJECT CupInHand FADE_OUT=0.3
> CLEAR all 0.3
> SFX Page
if $SAVE_Letter != "kept"
    > ACTOR Per POS=Center EXPRESSION=surprised
    > OBJECT DryLetter POSITION=1,-6,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.4
    In the register under Percival's arm, at line 412, your letter rustles. @ln08
else
    > OBJECT DryLetter POSITION=0,-6,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.4
    Your letter rustles in your pocket. @ln09
> OBJECT DryLetter FADE_OUT=0.3
> CLEAR all 0.3
> TEXT STYLE=Letter
There is a bed free.<br>Come in, it is late. @ln42
> TEXT STYLE=default
> OBJECT DryLetter POSITION=0,-6,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.3
It is dry. @ln10
> WAIT 1.4
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
-> Street
== Street
> BGM Lake FADE=3 VOLUME=0.8
> OBJECT DryLetter DESTROY
> BACKGROUND lakefloor
> CAMERA Zoom=210% TARGET_OFFSET=-2.8,-4.2
> UILAYER Everybody HIDE TIME=0
> UILAYER Street TIME=0
> SCREEN FADEOUT TIME=1
> CAMERA Zoom=180% TARGET_OFFSET=-2.4,-3.6 TIME=6 WAIT=false
At the bottom of the lake there is a street, complete with house numbers and window boxes full of weed. @ln11
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> BACKGROUND darklamp crossfade 0.8
> CAMERA Zoom=118% TARGET_OFFSET=0,-0.6 TIME=3 WAIT=false
At its end lies a puddle. It is all that is left of the lake, and it is holding a lamp. @ln12
Wes (off): Four hundred and eleven in the water, that first night. I had counted right. The lake gave you its lamp, and kept the reflection. @ln48
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND lakefloor crossfade 0.5
> ACTOR @SmallCharEmiAcademy POS=center-3.9@0.9 POS_Y=2
> ACTOR @SmallCharOthAcademy POS=center-1.3@0.9 POS_Y=1.8
> ACTOR @SmallCharHlmAcademy POS=center1.3@0.9 POS_Y=1.8
> ACTOR @SmallCharVicAcademy POS=center3.9@0.9 POS_Y=2
> OBJECT Light1 AS=Light POSITION=-3,-3.9,0 LOCAL_SCALE=1.6,1.6,1
> OBJECT Light2 AS=Light POSITION=-0.4,-4.1,0 LOCAL_SCALE=1.6,1.6,1
> OBJECT Light3 AS=Light POSITION=2.2,-4.1,0 LOCAL_SCALE=1.6,1.6,1
> OBJECT Light4 AS=Light POSITION=4.5,-3.9,0 LOCAL_SCALE=1.6,1.6,1
> WAIT 0.8
> SFX Gloom VOLUME=0.5
> OBJECT Light3 FADE_OUT=0.5
> WAIT 0.7
> SFX Gloom VOLUME=0.5
> OBJECT Light1 FADE_OUT=0.5
> WAIT 0.5
> OBJECT Light4 FADE_OUT=0.5
A reflection has no light of its own, so it takes whatever comes near. @ln49
> OBJECT Light2 FADE_OUT=0.3
> CLEAR all 0.3
> OBJECT Light1 DESTROY
> OBJECT Light2 DESTROY
> OBJECT Light3 DESTROY
> OBJECT Light4 DESTROY
> ACTOR Nor POS=Right EXPRESSION=neutral
Nor: Lights: ninety. Eighty... No. @ln13
> ACTOR Nor ANIMATION=sigh
> OBJECT Penny POS=Right OFFSET_POSITION=-2,2.9,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.4
Instead of counting on, he takes a penny out of his shoe. @ln14
> BGM Lake STOP FADE=0.6
> OBJECT Penny FADE_OUT=0.3
> CLEAR all 0.3
> WAIT 0.6
> SFX Coin
> BACKGROUND penny crossfade 0.6
> CAMERA Zoom=135% TARGET_OFFSET=0,0.3 TIME=3 WAIT=false
He lays it on the stones. @ln15
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND lakefloor crossfade 0.5
> SFX Pipes LOOP IN=1.5 OUT=1
> ACTOR Nor POS=closeup EXPRESSION=sad
Nor: [e=sad]Paid, in 1871. I found it in spring. One penny too many. @ln16
Nor: Every sum since would have been wrong. So I said nothing. @ln43
Nor: That week it was struck off. As unpaid. @ln50
> ACTOR Nor POS=Right EXPRESSION=sad
> ACTOR Wes POS=Left EXPRESSION=sad
> WAIT 0.6
Wes: [e=sad]You knew, all spring. And I kept the kettle on. @ln59
> WAIT 1
> CLEAR all 0.4
> BACKGROUND gatesshut crossfade 0.8
Outside Laurent's gates the puddle goes on getting smaller. @ln17
> ACTOR Lau POS=left-8 EXPRESSION=neutral
> MOVE Lau Left 1.4 InOutSine
if $SAVE_Castle == "laurent"
    Lau: [e=smile]You rowed me out to a weathercock. Below it there was a roof, below that a landing, and below that, as it turns out, a house. @ln44
else
    Lau: Nobody rowed me out, that evening. So I waited on the shore, and the house came to me, room by room. @ln45
Lau: Tonight I crossed my ballroom, from the north door to the south door, as people do in houses. I did it twice. @ln18
> WAIT 1
> ACTOR Lau POS=closeup
Lau: [e=sad]Open my gates. If it needs somewhere to stay, it knows the house. @ln19
> CLEAR all 0.4
> SFX Creak
> BACKGROUND gatesopen crossfade 1.4
> SFX Wave
> CAMERA Zoom=150% TARGET_OFFSET=0,-2 TIME=1.6
The puddle crosses the floor once, out of politeness, and comes back to wait on the doorstep. @ln20
> SFX Drop
> WAIT 2
Everybody waits with it, and nobody knows what for. @ln51
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CAMERA Zoom=100% TARGET_OFFSET=0,0
-> Dark
== Dark
> BACKGROUND darklamp
> SCREEN FADEOUT TIME=1.2
Somebody hands you back your lantern. It is the only light left, and no bigger than a spark. You put your hand into your pocket. @ln21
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
    Qui (off): “A number,” I would have written, but you have written it yourself, and I am not changing a thing. @ln25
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
> OBJECT Gift FADE_OUT=0.4
> OBJECT Number413 FADE_OUT=0.4
> CAMERA Zoom=150% TARGET_OFFSET=0,-0.6 TIME=3 WAIT=false
Wes (off): I have lit every lamp up there, and never asked whose it was. @ln52
> WAIT 1
Wes (off): Good evening. Is this one yours? @ln53
> SFX Drop
> WAIT 1.5
The puddle holds it up to him, as high as a puddle can. @ln30
* Light it from mine @ln31
    set $SAVE_Lamp = "mine"
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
    > SFX Match
    > OBJECT Flame1 AS=Light POSITION=0,-5.9,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.5
    You share your spark, and have as much of it as before. @ln32
* Pass the spark round first @ln33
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
    It goes from hand to hand, past Victor and Holm, and for once nobody asks for a fifth. It comes back as a flame. @ln34
> SAVE_VARIABLES
> BGM HighWater FADE=3
> OBJECT Flame1 FADE_OUT=1
> OBJECT Flame2 FADE_OUT=1
> OBJECT Flame3 FADE_OUT=1
> OBJECT Flame4 FADE_OUT=1
> OBJECT Flame5 FADE_OUT=1
> OBJECT Flame6 FADE_OUT=1
> BACKGROUND goldlamp crossfade 2
> CAMERA Zoom=114% TARGET_OFFSET=0,-0.6 TIME=4 WAIT=false
It turns gold. @ln35
> WAIT 2
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> OBJECT Flame1 DESTROY
> OBJECT Flame2 DESTROY
> OBJECT Flame3 DESTROY
> OBJECT Flame4 DESTROY
> OBJECT Flame5 DESTROY
> OBJECT Flame6 DESTROY
> BGM HighWater STOP FADE=1
> SFX Pipes STOP OUT=1
> BACKGROUND lakefloorbare crossfade 1
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> OBJECT Lamp AS=LanternInHand POSITION=-1.6,-6.2,0 LOCAL_SCALE=3.2,3.2,1 FADE_IN=0.4
The puddle is gone. It has left you the lamp, and Norbert his penny, rinsed. @ln36
> WAIT 1
> ACTOR Ulr POS=right9 EXPRESSION=neutral
> SFX Step
> MOVE Ulr Right 1.4 OutSine
> OBJECT Towel POS=Right OFFSET_POSITION=-1.9,2.2,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.2
Ulric has brought his towel, but there is nothing to dry. @ln54
Ulr: [e=sad]“One step a night, so that somebody can call you back.” That was the last step. And nobody... @ln55
-> Midnight
== Midnight
> SFX Bell VOLUME=0.6
> OBJECT Towel FADE_OUT=0.3
> OBJECT Lamp FADE_OUT=0.3
> CLEAR all 0.3
> UILAYER Street HIDE TIME=0
> UILAYER Midnight TIME=0
> CAMERA Zoom=160% TARGET_OFFSET=2,4 TIME=0.6
It strikes midnight, far above. @ln37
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
> WAIT 1.5
if $SAVE_Gargoyle != ""
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
    > UILAYER Midnight HIDE TIME=0.3
    > BACKGROUND nextroof crossfade 0.5
    if $SAVE_Gargoyle == "promise"
        > ACTOR @SmallmonGargoyle POS=center0@1.6
        You had promised the gargoyle one quiet midnight. It had not meant this one. @ln56
    else
        > ACTOR @FSmonGargoyleScarfOff POS=center0@0.66 POS_Y=1.2
        On its roof the gargoyle unwinds your scarf, to hear better. @ln57
    > CLEAR all 0.3
    > UILAYER Midnight TIME=0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND lakefloorbare crossfade 0.5
> OBJECT Lamp AS=LanternInHand POSITION=-0.6,-5.6,0 LOCAL_SCALE=3.2,3.2,1
> ACTOR @SmallCharEmiAcademy POS=center-3.3@0.72 POS_Y=3
> ACTOR @SmallCharOthAcademy POS=center-0.8@0.72 POS_Y=3.1
> ACTOR @SmallCharDukAcademy POS=center1.8@0.72 POS_Y=3
> ACTOR @SmallCharNorAcademy POS=center-4.2@1 POS_Y=1.4
> ACTOR @SmallCharWesAcademy POS=center-2@1.1 POS_Y=0.9
> ACTOR @SmallCharLauAcademy POS=center0.9@1 POS_Y=1.5
Twelve. Everybody looks to where the lake was. @ln38
> WAIT 2.5
> SFX Step
> ACTOR @SmallCharOdoAcademy POS=right9@1.15 POS_Y=0.8
> MOVE @SmallCharOdoAcademy center3.5@1.15 1.8 InOutSine
Odoric has come down all forty-one steps, and doesn't shout. @ln39
Odo (off): I never heard the thirteenth. @ln40
> WAIT 2
Odo (off): Now I hear it missing. @ln58
> TEXT Hide 6
> WAIT 3
