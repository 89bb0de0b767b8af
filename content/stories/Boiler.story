== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND commonroom in 1
> UILAYER Cold
> ACTOR Vic POS=Left EXPRESSION=smug
> ACTOR Hlm POS=Right EXPRESSION=worried
You can see everybody's breath. It is the warmest thing in the room. @wb01
Vic: One fifth of the fountain is mine, north side, as registered. You watered roses from it. @wb02
Hlm: They were thirsty. I did say sorry. @wb03
Vic: [e=surprised]Not to me. @wb04
Hlm: No. To the fountain. @wb05
> CLEAR all 0.3
> ACTOR Bas POS=Center EXPRESSION=worried
Bas: No heat, no dumplings. No dumplings, and every old quarrel is back by eight. @wb06
Bas: I cook for four hundred and twelve people. That is what I cook against. @wb07
Bas: [e=neutral]Please. Find me the heat. I can hold them until nine, with bread. @wb08
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
> UILAYER Cold HIDE TIME=0
> UILAYER CellarDoor TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Oth POS=Right EXPRESSION=neutral
> SFX Knock
Otho knocks on the cellar door. He knocks on the wall. He knocks on your lantern. @wb09
Oth: Sound. All three. @wb10
> ACTOR Hub POS=Left EXPRESSION=laugh
Hub: I am so sorry about the cold! The cheeses have never felt better! @wb11
Hub: This is Margaret. Margaret, this is the new student. And this is Margaret! @wb12
Oth: Hubert keeps the cellar. @wb13
* "Come with us." @wb14
    set $SAVE_Hubert = "came"
    Hub: [e=smile]With pleasure! I'll introduce you to the boiler. @wb15
    -> CellarWithHubert
* "Stay with them." @wb16
    set $SAVE_Hubert = "stayed"
    Hub: [e=shy]Somebody should. Margaret gets ideas in the cold. @wb17
    -> Cellar
== CellarWithHubert
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND cellar
> UILAYER CellarDoor HIDE TIME=0
> UILAYER Cellar TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Oth POS=Right EXPRESSION=neutral
> ACTOR Hub POS=Left EXPRESSION=smile
Hub: Boiler, this is Otho. Otho, this is the boiler! @wb18
Oth: We've met. I built the door round it. @wb19
-> Thirsty
== Cellar
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND cellar
> UILAYER CellarDoor HIDE TIME=0
> UILAYER Cellar TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Oth POS=Right EXPRESSION=neutral
The boiler stands in the dark like a cow that has heard you coming. @wb20
Oth: Evening. @wb21
-> Thirsty
== Thirsty
The boiler would like a word. It takes all its pipes to say it. @wb22
> SCREEN SHAKE Small TIME=0.8
"Thirsty." @wb23
Oth: [e=surprised]It drinks from the lake. Nobody runs out of lake. @wb24
Oth: [e=neutral]Hold it still. I have to get behind it. @wb25
> SFX Strike
> SCREEN SHAKE Big TIME=0.8
It does not want to be held. It also does not want to step on anyone. @wb26
> SFX Strike
Otho rivets. Then he knocks on the long pipe, and keeps his ear there. @wb27
Oth: [e=worried]Pipe's sound. There's nothing in it. @wb28
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
-> Buckets
== Buckets
> BACKGROUND harbour
> UILAYER Cellar HIDE TIME=0
> UILAYER Shore TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Oth POS=Right EXPRESSION=neutral
The pipe leaves the wall, crosses the shore and ends in the air. @wb29
The lake is an arm's length below it. Twelve steps stand dry. @wb30
Oth: Pipe's where I left it. @wb31
> ACTOR Bas POS=Left EXPRESSION=neutral
Bas: Then we carry. Four hundred people, three buckets. Start with whoever shouts. @wb32
They pass the buckets up from hand to hand, and go on quarrelling. @wb33
> CLEAR all 0.3
> ACTOR Vic POS=Left EXPRESSION=smug
> ACTOR Hlm POS=Right EXPRESSION=smile
Vic: One fifth of that bucket is mine. @wb34
Hlm: Then hold that side, please. It's heavy. @wb35
> BGM Home FADE=3 FADEOUT=1
By the fortieth bucket nobody remembers who was right. By the sixtieth it smells of dumplings. @wb36
> CLEAR all 0.3
> ACTOR Bas POS=Left EXPRESSION=smile
> ACTOR Oth POS=Right EXPRESSION=neutral
> SFX Knock
The pipes clear their throats. The boiler has a message. It came in with the last of the water. @wb37
"Thank you for ninety warm winters." @wb38
Bas: [e=surprised]From whom? @wb39
It didn't catch the name. @wb40
* Tell everyone at supper @wb41
    set $SAVE_Boiler = "told"
    Bas: [e=smile]Then I'll make more. News makes people hungry. @wb42
* Keep it quiet @wb43
    set $SAVE_Boiler = "quiet"
    Bas: [e=neutral]As you like. I know what is in every soup here, and I never say. @wb44
> CLEAR Bas
> SFX Knock
Otho knocks on the wall and waits. Nothing knocks back. @wb45
Oth: [e=worried]Nobody thanks a boiler. @wb46
> WAIT 1.2
Oth: [e=sad]Unless they're going. @wb47
> WAIT 1
