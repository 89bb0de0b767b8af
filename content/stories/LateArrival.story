== Start
> BGM Wind FADE=2 FADEOUT=1
> TEXT STYLE=Title
A Late Arrival @la00
> BACKGROUND harbour in 1
> TEXT STYLE=default
> UILAYER Lake
> ACTOR Gar POS=Center EXPRESSION=neutral
The lake is black and the boat is small. Your trunk has the better seat. @la01
Gar: Hold the lantern higher. @la02
Gar: Not that high. The fish look up. @la03
You have one trunk, one damp letter and no umbrella. @la04
Gar: Letter's wet. @la05
Gar: What does it say? @la06
"There is a bed free. Come in, it is late." No name stands under it. @la07
Gar: [e=surprised]Hm. Who did you ask? @la08
You had folded a paper boat, put it on a river, and expected no answer. @la09
Gar: [e=neutral]What was on it? On the boat. @la10
* "A bed, please." @la11
    set $SAVE_Boat = "bed"
    Gar: [e=smile]Short. Good. It was a small boat. @la12
* "Is anyone awake?" @la13
    set $SAVE_Boat = "awake"
    Gar: [e=smug]Here? All of us. It's night. @la14
* "Where does this go?" @la15
    set $SAVE_Boat = "where"
    Gar: [e=smile]The river? Here. Then it stops for the night, like you. @la16
He rows. After a while he ties a knot in a bit of rope and puts it in your hand. @la17
You have the feeling that this was a long conversation. @la18
> CLEAR all 0.4
The boat touches stone. Nine steps lead up out of the water. @la19
> SFX Bell
Above the roofs a bell strikes midnight. It takes thirteen strokes. Nobody looks up. @la20
> ACTOR Dre POS=Left EXPRESSION=angry
> ACTOR Nik POS=Right EXPRESSION=neutral
Dre: Halt! Who goes there, and has he eaten? @la21
Nik: She asks everyone. @la22
* "A student. And no." @la23
    Dre: [e=worried]No supper, and no excuse. That is a confession. @la24
    Nik: [e=smile]She means: take the sandwich. It is the good one. @la25
* Offer her half your sandwich @la26
    Dre: [e=surprised]Is that a bribe? @la27
    Nik: [e=smile]It is half a sandwich, Drexel. @la28
    Dre: [e=shy]Then I am half bribed. Sit down. Eat the rest. @la29
Dre: [e=neutral]Now. Who invited you? @la30
You hold out the letter. It drips on the top step. @la31
Dre: [e=worried]No name. I know every hand on this island. This is none of them. @la32
Nik: Read her the end. @la33
> WAIT 0.6
Dre: [e=surprised]"Come in, it is late." @la34
Nik: That is rule one. @la35
Dre: [e=neutral]Nobody sent for you, then. By rule one. Come in. @la36
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
> BGM Home FADE=3 FADEOUT=1
> BACKGROUND academy
> UILAYER Lake HIDE TIME=0
> UILAYER Lamps TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Wes POS=Center EXPRESSION=neutral
The lamps along the wall have numbers. All of them burn but one. @la37
Wes: Four hundred and nine. Four hundred and ten. Four hundred and eleven... @la38
Wes: [e=smile]Oh. Good evening. Could you hold this? I need both hands for the small ones. @la39
> SFX Confirm
A flame stands up behind the glass. Lamp 412 has been dark since spring. @la40
Wes: There. That's everybody home. Now I can go to bed. @la41
You ask whose lamp it was. @la42
Wes: [e=neutral]I light them. I don't ask. @la43
> WAIT 1
Wes: [e=sad]I should have asked. @la44
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
> BACKGROUND commonroom
> UILAYER Lamps HIDE TIME=0
> UILAYER Fire TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Nik POS=Right EXPRESSION=smile
Nik: This soup was left over. It is still hot. @la45
It fills the bowl exactly, and there is a spoon beside it. @la46
Niklas puts three chairs at the fire. There are two of you. @la47
> WAIT 0.6
You reach for the third. @la48
Nik: [e=neutral]That one is taken. @la49
> BGM Wind FADE=3 FADEOUT=1
Nobody sits in it. The seat is wet. @la50
> WAIT 1
