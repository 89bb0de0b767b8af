== Start
> BGM SixtyBuckets FADE=2 FADEOUT=1
> BACKGROUND commonroom in 1
> UILAYER Cold
> ACTOR Hlm POS=right-0.6 EXPRESSION=worried
> ACTOR Vic POS=left0.6 EXPRESSION=smug
You can see everybody's breath. It is the warmest thing in the room. @wb01
There is one blanket. Victor and Holm have both ends of it. @wb70
> MOVE Hlm right-0.1 0.4 WAIT=false
> MOVE Vic left1.1 0.4
Vic: One fifth of the fountain is mine, north side, as registered. You watered roses from it. @wb02
> MOVE Vic left0.2 0.4 WAIT=false
> MOVE Hlm right-1.1 0.4
Hlm: They were thirsty. I did say sorry. @wb03
Vic: [e=surprised]Not to me. @wb04
Hlm: No. To the fountain. @wb05
> SFX Knock
Somewhere in the wall a pipe gurgles. Nobody asks it to stop. @wb71
> CLEAR Vic 0.2
> ACTOR Bas POS=left-8 EXPRESSION=worried
> MOVE Bas Left 1 OutSine
Bas: Door shut, gloves on, sit down. Without dumplings, every old quarrel is back by eight. @wb06
Bas: I cook for four hundred and twelve people. That is what I cook against. @wb07
Bas: [e=neutral]Please. Find me the heat. I can hold them until nine, with bread. @wb08
> SCREEN FADEIN TIME=0.5
> WAIT 0.3
> CLEAR all 0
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
> MOVE Oth Right 0.8
Otho knocks on the cellar door. He knocks on the wall. He knocks on your lantern. @wb09
Oth: Sound. All three. @wb10
> ACTOR Hub POS=Left EXPRESSION=laugh
Hub: I am so sorry about the cold! The cheeses have never felt better! @wb11
> CLEAR all 0.2
> CAMERA Zoom=230% TARGET_OFFSET=3.4,-0.8 TIME=1.6
Hub (off): This is Margaret. Margaret, this is the new student. And this is Margaret! @wb12
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Oth POS=Right
> ACTOR Hub POS=Left EXPRESSION=smile
Oth: Hubert keeps the cellar. @wb13
* "Come with us." @wb14
    set $SAVE_Hubert = "came"
    Hub: [e=smile]With pleasure! I'll introduce you to the boiler. @wb15
* "Stay with them." @wb16
    set $SAVE_Hubert = "stayed"
    Hub: [e=shy]Somebody should. Margaret gets ideas in the cold. @wb17
> SCREEN FADEIN TIME=0.5
> WAIT 0.3
> CLEAR all 0
-> Cellar
== Cellar
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND boiler
> CAMERA Zoom=190% TARGET_OFFSET=0,-2
> UILAYER CellarDoor HIDE TIME=0
> UILAYER Cellar TIME=0
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=2.5
The boiler stands in the dark like a cow that has heard you coming. @wb20
> ACTOR Oth POS=right0.6 EXPRESSION=neutral
if $SAVE_Hubert == "came"
    > ACTOR Hub POS=left-0.6 EXPRESSION=smile
    Hub: Boiler, this is Otho. Otho, this is the boiler! @wb18
    Oth: We've met. I built the door round it. @wb19
    > CLEAR Hub 0.2
else
    Oth: Evening. @wb21
if $SAVE_Companion == "Lin"
    Lin (off): Feed it. @wb72
else if $SAVE_Companion == "Qui"
    Qui (off): "It's only a boiler," you say, and it has heard you, so I have written "an elder". @wb73
else if $SAVE_Companion == "Cas"
    Cas (off): It looked at me. That's new. @wb74
else if $SAVE_Companion == "Wes"
    Wes (off): One boiler, two eyes. I'll hold the lantern lower. @wb75
The boiler would like a word. It takes all its pipes to say it. @wb22
> SCREEN SHAKE Small TIME=0.8
> CLEAR all 0.2
> CAMERA Zoom=210% TARGET_OFFSET=-2.4,4
> CAMERA TARGET_OFFSET=2.4,4 TIME=2
> SFX Knock
"Thirsty." @wb23
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> ACTOR Oth POS=right0.6 EXPRESSION=surprised
Oth: [e=surprised]It drinks from the lake. Nobody runs out of lake. @wb24
Oth: [e=neutral]Hold it still. I have to get behind it. @wb25
> CLEAR Oth 0.2
> SFX Blast
> SCREEN SHAKE Big TIME=0.8
> CAMERA Zoom=130% TARGET_OFFSET=0,-1 Dutch=4 TIME=0.5
It does not want to be held. It also does not want to step on anyone. @wb26
> SFX Strike
> SCREEN SHAKE Big TIME=0.5
> CAMERA Dutch=-4 TIME=0.4
> SFX Strike
> CAMERA Zoom=100% TARGET_OFFSET=0,0 Dutch=0 TIME=0.5
> ACTOR Oth POS=right0.6 EXPRESSION=closed
Otho rivets. Then he knocks on the long pipe, and keeps his ear there. @wb27
> BGM Wind STOP FADE=0.5
> WAIT 2
Oth: [e=worried]Pipe's sound. There's nothing in it. @wb28
> SCREEN FADEIN TIME=0.5
> WAIT 0.3
> CLEAR all 0
-> Buckets
== Buckets
> BACKGROUND steps10
> CAMERA Zoom=160% TARGET_OFFSET=-1.5,-2
> UILAYER Cellar HIDE TIME=0
> UILAYER Shore TIME=0
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=105% TARGET_OFFSET=0,0 TIME=3
The pipe leaves the wall, crosses the shore and ends in the air. @wb29
The lake is an arm's length below it. Twelve steps stand dry. @wb30
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND harbour crossfade 0.5
> ACTOR Oth POS=Right EXPRESSION=neutral
Oth: Pipe's where I left it. @wb31
> ACTOR Bas POS=Left EXPRESSION=neutral
Bas: Everybody up, gloves off, three buckets. Start with whoever shouts. @wb32
> CLEAR all 0.3
> BGM SixtyBuckets FADE=2
> ACTOR @SmallCharThoAcademy POS=center-3.6@1.1
> ACTOR @SmallCharVicAcademy POS=center-1.2@1.1
> ACTOR @SmallCharHlmAcademy POS=center1.2@1.1
> ACTOR @SmallCharDukAcademy POS=center3.6@1.1
> SFX Splash
They pass the buckets up from hand to hand, and go on quarrelling. @wb33
> ACTOR Vic POS=left@0.9 EXPRESSION=smug
Vic: One fifth of that bucket is mine. @wb34
> ACTOR Hlm POS=right@0.9 EXPRESSION=smile
Hlm: Then hold that side, please. It's heavy. @wb35
> CLEAR all 0.3
> ACTOR @SmallCharOthAcademy POS=center-3.6@1.1
> ACTOR @SmallCharEmiAcademy POS=center-1.2@1.1
> ACTOR @SmallCharNedAcademy POS=center1.2@1.1
> ACTOR @SmallCharDreAcademy POS=center3.6@1.1
> SFX Splash
> WAIT 0.4
> SFX Splash
By the fortieth bucket nobody remembers who was right. By the sixtieth it smells of dumplings. @wb36
> CLEAR all 0.3
> ACTOR Bas POS=Left EXPRESSION=smile
> ACTOR Oth POS=Right EXPRESSION=neutral
Oth: Sixty a night, then. Till the lake's back. @wb84
> BGM SixtyBuckets STOP FADE=1.5
> SFX Knock
The pipes clear their throats. The boiler has a message. It came in with the last of the water. @wb37
> WAIT 1
"Thank you for ninety warm winters." @wb38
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
> WAIT 0.3
> CLEAR all 0
> BACKGROUND commonroom
> BGM Home FADE=2
> UILAYER Shore HIDE TIME=0
> UILAYER Supper TIME=0
> SCREEN FADEOUT TIME=0.6
if $SAVE_Hubert == "came"
    > ACTOR Hub POS=Center EXPRESSION=laugh
    Hub: Everybody, this is the boiler! It can't come upstairs! Boiler, this is everybody! @wb76
    > CLEAR Hub 0.2
> ACTOR Bas POS=Center EXPRESSION=neutral
Bas: Spoons down, mouths shut, ears up. "Thank you for ninety warm winters." @wb77
> BGM Home STOP FADE=1
> WAIT 2
> ACTOR Bas POS=hide
> ACTOR Vic POS=left EXPRESSION=smug
> ACTOR Hlm POS=right EXPRESSION=smile
Vic: You are welcome. @wb78
Hlm: You're welcome. @wb79
> CLEAR all 0.3
> ACTOR @SmallCharPerAcademy POS=center-3.6@1.1
> ACTOR @SmallCharEmiAcademy POS=center-1.2@1.1
> ACTOR @SmallCharHecAcademy POS=center1.2@1.1
> ACTOR @SmallCharNikAcademy POS=center3.6@1.1
Then four hundred people say it, not together. Nobody knows to whom. @wb80
> WAIT 2
== Quiet
> SCREEN FADEIN TIME=0.5
> WAIT 0.3
> CLEAR all 0
> BACKGROUND boiler
> UILAYER Shore HIDE TIME=0
> UILAYER Cellar TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Oth POS=right0.6 EXPRESSION=neutral
Late that night Otho goes down once more, and lays his hand on the pipe. @wb81
Oth: You're welcome. @wb82
> WAIT 2
Nothing knocks back. @wb83
> WAIT 2
