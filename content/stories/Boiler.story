== Start
> BGM SixtyBuckets FADE=2 FADEOUT=1
> SFX Pipes LOOP IN=2
> BACKGROUND commonroomcold in 1
> UILAYER Cold
> ACTOR Hlm POS=center2.3 EXPRESSION=worried
> ACTOR Vic POS=center-2.3 EXPRESSION=smug
> ACTOR Blanket AS=@FSBlanket POS=center0
> ALWAYS_ON_TOP Blanket
> OBJECT Cloud AS=Breath POSITION=-0.9,-1.2,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.6
> OBJECT Sorry AS=Breath POSITION=4.1,-1.6,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.9
You can see everybody's breath. It is the warmest thing in the room. @wb01
> OBJECT Cloud FADE_OUT=0.4
> OBJECT Sorry FADE_OUT=0.4
> MOVE Blanket center-0.7 0.4 WAIT=false
> MOVE Hlm center1.8 0.4 WAIT=false
> MOVE Vic center-2.6 0.4
Victor and Holm have to quarrel under one blanket, because there is no other. @wb70
> OBJECT Cloud POSITION=-0.8,-0.9,0 LOCAL_SCALE=1.6,1.6,1 FADE_IN=1
Vic: One fifth of the fountain is mine, north side, as registered. You watered roses from it. @wb02
> OBJECT Cloud POSITION=0.4,0.7,0 LOCAL_SCALE=3.4,3.4,1
> OBJECT Tail AS=Breath POSITION=-1.1,-1.3,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.4
The longer the sentence, the bigger its cloud. @wb85
> OBJECT Cloud FADE_OUT=1.5
> OBJECT Tail FADE_OUT=1
> MOVE Blanket center0.7 0.4 WAIT=false
> MOVE Hlm center2.6 0.4 WAIT=false
> MOVE Vic center-1.8 0.4
> OBJECT Sorry POSITION=0.5,-1.2,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.3
Hlm: They were thirsty. I did say sorry. @wb03
> OBJECT Sorry FADE_OUT=0.6
> MOVE Blanket center-0.4 0.3 WAIT=false
> MOVE Vic center-2.5 0.3 WAIT=false
> MOVE Hlm center2.1 0.3
Vic: [e=surprised]Not to me. @wb04
Hlm: No. To the fountain. @wb05
> SFX Open
> ACTOR Tho POS=center0.2 EXPRESSION=smug FADE_IN=0.3
Tho: You are both wrong. I have only just come in, and I am quite sure of it. @wb86
> WAIT 0.6
Vic: [e=think]In equal parts? @wb87
> SFX Knock
Somewhere in the wall a pipe gurgles, as if it were looking for a word. @wb71
> CLEAR all 0.3
> OBJECT Cloud DESTROY
> OBJECT Tail DESTROY
> OBJECT Sorry DESTROY
> OBJECT Mist1 AS=Breath POSITION=-3,-1.5,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.4
> OBJECT Mist2 AS=Breath POSITION=2.8,0.4,0 LOCAL_SCALE=3,3,1 FADE_IN=0.4
> OBJECT Mist3 AS=Breath POSITION=0.6,-4.8,0 LOCAL_SCALE=2.8,2.8,1 FADE_IN=0.4
> ACTOR Bas POS=left-8 EXPRESSION=worried
> MOVE Bas Center 1.2 OutSine
> OBJECT Loaf POSITION=0.3,-6.2,0 LOCAL_SCALE=2.3,2.3,1 FADE_IN=0.2
Bastian comes through the clouds with bread. A full mouth makes none. @wb88
> OBJECT Mist1 FADE_OUT=0.8
> OBJECT Mist2 FADE_OUT=1
> OBJECT Mist3 FADE_OUT=1.2
Bas: Door shut, gloves on, sit down. Without dumplings, every old quarrel is back by eight. @wb06
> OBJECT Loaf FADE_OUT=0.25
> ACTOR Bas POS=closeup
Bas: I cook for four hundred and twelve people. That is what I cook against. @wb07
> ACTOR Bas POS=Center
Bas: [e=neutral]Please, FirstName. Find me the heat. I can hold them until nine, with bread. @wb08
> CLEAR all 0.2
> OBJECT Mist1 DESTROY
> OBJECT Mist2 DESTROY
> OBJECT Mist3 DESTROY
> ACTOR Hlm POS=center2.3 EXPRESSION=worried
> ACTOR Vic POS=center-2.3 EXPRESSION=angry
> ACTOR Blanket AS=@FSBlanket POS=center0
> ALWAYS_ON_TOP Blanket
He gives you a loaf for the way, while a seam of the blanket begins to complain. @wb89
* Take the blanket with you @wb90
    set $Blanket = true
    > MOVE Blanket left-12 0.6
    > MOVE Vic center-1.7 0.6 WAIT=false
    > MOVE Hlm center1.7 0.6
    Now both of them are cold. They move together, to complain about you. @wb91
* Give them the loaf @wb92
    set $Blanket = false
    > ACTOR Hlm EXPRESSION=smile
    Holm breaks it, and holds out the larger half. Victor asks for a receipt. @wb93
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
> ALWAYS_ON_TOP CLEAR
-> CellarDoor
== CellarDoor
> BACKGROUND cellardoor
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> UILAYER Cold HIDE TIME=0
> UILAYER CellarDoor TIME=0
> SCREEN FADEOUT TIME=0.6
> SFX Knock
> ACTOR Oth POS=left-8 EXPRESSION=neutral
> MOVE Oth Left 0.8
> SFX Knock
> MOVE Oth Center 0.8
> SFX Knock
Otho knocks on the cellar door. He knocks on the wall. He knocks on your lantern. @wb09
Oth: Sound. All three. @wb10
> CLEAR all 0.2
> CAMERA Zoom=230% TARGET_OFFSET=3.4,-0.8 TIME=1.2
> SFX Knock
> WAIT 0.5
He knocks on a cheese. Somebody says: “Come in!” @wb96
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.6
> ACTOR Oth POS=left EXPRESSION=surprised
> ACTOR Hub POS=right8 EXPRESSION=laugh
> MOVE Hub right 0.6 OutSine
Hub: You've just missed somebody with wet hands, who apologised for the cold! And the cheeses have never felt better! @wb11
Hub: This is Margaret. Margaret, this is the new student. And this is Margaret! @wb12
* “Come with us.” @wb14
    set $SAVE_Hubert = "came"
    Hub: [e=smile]With pleasure! I'll introduce you to the boiler. @wb15
* “Stay with them.” @wb16
    set $SAVE_Hubert = "stayed"
    Hub: [e=shy]Somebody should. Margaret gets ideas in the cold. @wb17
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
-> Cellar
== Cellar
> BGM Wind FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND boiler
> CAMERA Zoom=190% TARGET_OFFSET=0,-2
> UILAYER CellarDoor HIDE TIME=0
> UILAYER Cellar TIME=0
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=2.5 WAIT=false
The boiler stands in the dark like a cow that has heard you coming. @wb20
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.4
> ACTOR Oth POS=right0.6 EXPRESSION=neutral
if $SAVE_Hubert == "came"
    > ACTOR Hub POS=left-0.6 EXPRESSION=smile
    Hub: Boiler, this is Otho. Otho, this is the boiler! @wb18
    Oth: We've met. I built the door round it. @wb19
else
    Oth: Evening. @wb21
> CLEAR all 0.3
> CAMERA Zoom=225% TARGET_OFFSET=0,0.6 TIME=1.6
if $SAVE_Companion == "Lin"
    Lin (off): Feed it. @wb72
else if $SAVE_Companion == "Qui"
    Qui (off): “It's only a boiler,” you say, and it has heard you, so I have written “an elder”. @wb73
else if $SAVE_Companion == "Cas"
    Cas (off): It looked at me. That's new. @wb74
else if $SAVE_Companion == "Wes"
    Wes (off): One boiler, two eyes. I'll hold the lantern lower. @wb75
> SCREEN SHAKE Small TIME=0.8
The boiler would like a word. It takes all its pipes to say it. @wb22
> CAMERA Zoom=230% TARGET_OFFSET=-2.6,5 TIME=0.5
> SFX Knock
> CAMERA TARGET_OFFSET=2.6,5 TIME=1.6
> SFX Knock
> CAMERA TARGET_OFFSET=2.6,1 TIME=0.8
“Thirsty.” @wb23
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
> ACTOR Oth POS=right0.6 EXPRESSION=surprised
Oth: [e=surprised]It drinks from the lake. Nobody runs out of lake. @wb24
Oth: [e=neutral]Hold it still. I have to get behind it. @wb25
> MOVE Oth right9 0.6
> CLEAR Oth 0
> SFX Blast
> SCREEN SHAKE Big TIME=0.8
> CAMERA Zoom=130% TARGET_OFFSET=0,-1 Dutch=4 TIME=0.5
It struggles, taking care not to step on anyone. @wb26
> SFX Strike
> SCREEN SHAKE Big TIME=0.5
> CAMERA Dutch=-4 TIME=0.4
> SFX Strike
> CAMERA Zoom=100% TARGET_OFFSET=0,0 Dutch=0 TIME=0.5
if $Blanket
    > ACTOR Blanket AS=@FSBlanket POS=center0 POS_Y=9
    > MOVE_Y Blanket 5.6 TIME=0.5
    You throw the blanket over its gauges. It stands still, the way a horse does. @wb94
else
    Having nothing else to hold it with, you put your arms round it. @wb95
> SFX Knock
> WAIT 0.4
> SFX Knock
> CLEAR all 0.3
> ACTOR Oth POS=closeup EXPRESSION=closed
Otho rivets. Then he knocks on the long pipe, and keeps his ear there. @wb27
> BGM Wind STOP FADE=0.5
> SFX Pipes STOP OUT=0.3
> WAIT 2
Oth: [e=worried]Pipe's sound. There's nothing in it. @wb28
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
-> Buckets
== Buckets
> BACKGROUND pipe
> CAMERA Zoom=220% TARGET_OFFSET=2.4,2.4
> UILAYER Cellar HIDE TIME=0
> UILAYER Shore TIME=0
> SCREEN FADEOUT TIME=0.6
> CAMERA TARGET_OFFSET=-2.8,1.6 TIME=2.5 WAIT=false
The pipe leaves the wall, crosses the shore and ends in the air. @wb29
> CAMERA TARGET_OFFSET=-2.6,-2.4 TIME=1.5
> SFX Drop
The lake is an arm's length below it. Twelve steps stand dry. @wb30
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbour12 crossfade 0.5
> ACTOR Oth POS=Right EXPRESSION=neutral
Oth: Pipe's where I left it. @wb31
> ACTOR Bas POS=Left EXPRESSION=neutral
Bas: Everybody up, gloves off, three buckets. Start with whoever shouts. @wb32
> CLEAR all 0.3
> BGM SixtyBuckets FADE=2
> ACTOR One AS=@SmallCharThoAcademy POS=center-3.6@1.1 POS_Y=1.4
> ACTOR Two AS=@SmallCharVicAcademy POS=center-1.2@1.1 POS_Y=1.4
> ACTOR Three AS=@SmallCharHlmAcademy POS=center1.2@1.1 POS_Y=1.4
> ACTOR Four AS=@SmallCharDukAcademy POS=center3.6@1.1 POS_Y=1.4
> OBJECT Bucket POSITION=-2.4,-5.4,0
> SFX Splash
> WAIT 0.4
> OBJECT Bucket POSITION=0,-5.4,0
> SFX Splash
> WAIT 0.4
> OBJECT Bucket POSITION=2.4,-5.4,0
They pass the buckets up from hand to hand, and go on quarrelling. @wb33
> CLEAR all 0.2
> OBJECT Bucket POSITION=0,-6.6,0 LOCAL_SCALE=2.2,2.2,1
> ACTOR Vic POS=left EXPRESSION=smug
Vic: One fifth of that bucket is mine. @wb34
> ACTOR Hlm POS=right EXPRESSION=smile
Hlm: Then hold that side, please. It's heavy. @wb35
> OBJECT Bucket FADE_OUT=0.2
> CLEAR all 0.2
> ACTOR Five AS=@SmallCharOthAcademy POS=center7.2@1.1 POS_Y=1.4
> ACTOR Six AS=@SmallCharNedAcademy POS=center9.6@1.1 POS_Y=1.4
> ACTOR Seven AS=@SmallCharDreAcademy POS=center12@1.1 POS_Y=1.4
> ACTOR Eight AS=@SmallCharEmiAcademy POS=center14.4@1.1 POS_Y=1.4
> OBJECT Bucket DESTROY
> MOVE Five center-3.6@1.1 1.6 WAIT=false
> MOVE Six center-1.2@1.1 1.6 WAIT=false
> MOVE Seven center1.2@1.1 1.6 WAIT=false
> MOVE Eight center3.6@1.1 1.6
> OBJECT Bucket POSITION=0,-5.4,0
> SFX Splash
Further down, Drexel asks each bucket where it has been. @wb97
> OBJECT Bucket POSITION=2.4,-5.4,0
> OBJECT Second AS=Bucket POSITION=0,-5.4,0
> SFX Splash
> WAIT 0.4
> OBJECT Third AS=Bucket POSITION=-2.4,-5.4,0
> SFX Splash
By the fortieth bucket nobody remembers who was right. By the sixtieth it smells of dumplings. @wb36
> OBJECT Bucket FADE_OUT=0.3
> OBJECT Second FADE_OUT=0.3
> OBJECT Third FADE_OUT=0.3
> CLEAR all 0.3
> ACTOR Bas POS=Left EXPRESSION=smile
> ACTOR Oth POS=Right EXPRESSION=neutral
Oth: Sixty a night, then. Till the lake's back. @wb84
> BGM SixtyBuckets STOP FADE=1.5
> CLEAR all 0.3
> BACKGROUND pipe crossfade 0.5
> CAMERA Zoom=220% TARGET_OFFSET=-2.6,1.4 TIME=2 WAIT=false
> SFX Knock
The pipes clear their throats. The boiler has a message. It came in with the last of the water. @wb37
> WAIT 1
“Thank you for ninety warm winters.” @wb38
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbour12 crossfade 0.5
> ACTOR Bas POS=Center EXPRESSION=surprised
Bas: [e=surprised]From whom? @wb39
It didn't catch the name. @wb40
* Tell everyone at supper @wb41
    set $SAVE_Boiler = "told"
    Bas: [e=smile]Then I'll make more. News makes people hungry. @wb42
    > SAVE_VARIABLES
    -> Supper
* Keep it quiet @wb43
    set $SAVE_Boiler = "quiet"
    Bas: [e=neutral]As you like. I know what is in every soup here, and I never say. @wb44
    > SAVE_VARIABLES
    -> Quiet
== Supper
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
> BACKGROUND refectory
> CAMERA Zoom=150% TARGET_OFFSET=0,3
> BGM Home FADE=2
> UILAYER Shore HIDE TIME=0
> UILAYER Supper TIME=0
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1.2
if $SAVE_Hubert == "came"
    > ACTOR Hub POS=Center EXPRESSION=laugh
    Hub: Everybody, this is the boiler! It can't come upstairs! Boiler, this is everybody! @wb76
    > CLEAR Hub 0.2
if $Blanket
    Victor and Holm share a bench. Their blanket is in the cellar, on somebody who was colder. @wb98
> ACTOR Bas POS=Center EXPRESSION=neutral
Bas: Spoons down, mouths shut, ears up. “Thank you for ninety warm winters.” @wb77
> BGM Home STOP FADE=1
> WAIT 2
> ACTOR Bas POS=hide
> ACTOR Vic POS=left EXPRESSION=smug
> ACTOR Hlm POS=right EXPRESSION=smile
Vic: You are welcome. @wb78
Hlm: You're welcome. @wb79
> CLEAR all 0.3
> CAMERA Zoom=150% TARGET_OFFSET=0,-2 TIME=0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=4 WAIT=false
Then four hundred people say it, not together. Nobody knows to whom. @wb80
> WAIT 2
== Quiet
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
> BACKGROUND boiler
> UILAYER Shore HIDE TIME=0
> UILAYER CellarLater TIME=0
> SCREEN FADEOUT TIME=0.6
if $Blanket
    > ACTOR Blanket AS=@FSBlanket POS=center0 POS_Y=5.6
> ACTOR Oth POS=right0.6 EXPRESSION=neutral
Late that night Otho goes down once more, and lays his hand on the pipe. @wb81
if $Blanket
    The blanket is still there. He tucks it in. @wb99
Oth: You're welcome. @wb82
> WAIT 2
Nothing knocks back. @wb83
> WAIT 2
