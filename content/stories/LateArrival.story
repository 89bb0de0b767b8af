== Start
> BGM OneSeat FADE=2 FADEOUT=1
> TEXT STYLE=Title
A Late Arrival @la00
> BACKGROUND lake in 1
> TEXT STYLE=default
> UILAYER Lake
> SFX Oars
The lake is black and the boat is small. Your trunk has the better seat. @la01
> ACTOR Gar POS=right-0.3 EXPRESSION=neutral
Gar: Hold the lantern higher. @la02
Gar: Not that high. The fish look up. @la03
> SCREEN NOISE boat 1.4 0.3
> SFX Splash
> SCREEN SHAKE Big TIME=0.6
A wave. Then there is no lantern. @la61
> SCREEN FADEIN TIME=0.15
> BGM OneSeat STOP FADE=0.4
> CLEAR all 0
> SCREEN NOISE CLEAR
> SFX Oars
> WAIT 1.6
> SFX Oars
Under the boat a light passes, from the bow to the stern. It takes its time. @la62
> SFX Drop
> WAIT 1.2
> BACKGROUND wetlantern
> CAMERA Zoom=140% TARGET_OFFSET=0,-1
> SCREEN FADEOUT TIME=0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=2.5
Your lantern stands on the trunk. It drips, and it burns. @la63
> BACKGROUND lake crossfade 0.5
> ACTOR Gar POS=right-0.3 EXPRESSION=surprised
Gar: I dropped eleven here. @la64
> WAIT 1
Gar: [e=worried]None came back. @la65
> BGM OneSeat FADE=3 FADEOUT=1
You have one trunk, one damp letter and no umbrella. @la04
Gar: [e=neutral]Letter's wet. @la05
Gar: What does it say? @la06
> CLEAR all 0.2
> BACKGROUND paperboat crossfade 0.6
"There is a bed free. Come in, it is late." No name stands under it. @la07
> BACKGROUND lake crossfade 0.6
> ACTOR Gar POS=right-0.3 EXPRESSION=surprised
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
> SAVE_VARIABLES
> SFX Oars
He rows. After a while he ties a knot in a bit of rope and puts it in your hand. @la17
You have the feeling that this was a long conversation. @la18
> SCREEN FADEIN TIME=0.5
> CLEAR all 0
> BACKGROUND steps10
> CAMERA Zoom=170% TARGET_OFFSET=-1,-4
> BGM Lake FADE=2 FADEOUT=1
> SCREEN FADEOUT TIME=0.6
> CAMERA Zoom=110% TARGET_OFFSET=0,0 TIME=4
The boat touches stone. Nine steps lead up out of the water. @la19
> SFX Bell
> SCREEN SHAKE Small
Above the roofs a bell strikes midnight. It takes thirteen strokes. Nobody looks up. @la20
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND harbour crossfade 0.5
> ACTOR Dre POS=left-8 EXPRESSION=angry
> MOVE Dre Left 0.5 OutSine
Dre: Halt! Who goes there, and has he eaten? @la21
> ACTOR Nik POS=Right EXPRESSION=neutral
Nik: She asks everyone. @la22
* "A student. And no." @la23
    Dre: [e=worried]No supper, and no excuse. That is a confession. @la24
    Nik: [e=smile]She means: take the sandwich. It is the good one. @la25
* Offer her half your sandwich @la26
    Dre: [e=surprised]Is that a bribe? @la27
    Nik: [e=smile]It is half a sandwich, Drexel. @la28
    Dre: [e=shy]Then I am half bribed. Sit down. Eat the rest. @la29
Dre: [e=neutral]Now. Who invited you? @la30
> SFX Drop
You hold out the letter. It drips on the top step. @la31
> ACTOR Dre POS=closeup EXPRESSION=worried
Dre: [e=worried]No name. I know every hand on this island. This is none of them. @la32
> ACTOR Dre POS=Left
Nik: Read her the end. @la33
> WAIT 0.6
Dre: [e=surprised]"Come in, it is late." @la34
Nik: That is rule one. @la35
Dre: [e=neutral]Nobody sent for you, then. By rule one. Come in. @la36
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
> CLEAR all 0
> BGM Home FADE=3 FADEOUT=1
> BACKGROUND corridor
> CAMERA Zoom=180% TARGET_OFFSET=0,0.5
> UILAYER Lake HIDE TIME=0
> UILAYER Lamps TIME=0
> SCREEN FADEOUT TIME=0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=3
The lamps along the wall have numbers. All of them burn but one. @la37
> ACTOR Wes POS=left-8 EXPRESSION=neutral
> MOVE Wes Center 3 OutSine
Wes: Four hundred and nine. Four hundred and ten. Four hundred and eleven... @la38
Wes: [e=smile]Oh. Good evening. Could you hold this? I need both hands for the small ones. @la39
> SFX Match
> SCREEN FADEIN COLOR=#ffc070 TIME=0.15
> SCREEN FADEOUT COLOR=#ffc070 TIME=1
A flame stands up behind the glass. Lamp 412 has been dark since spring. @la40
Wes: There. That's everybody home. Now I can go to bed. @la41
You ask whose lamp it was. @la42
Wes: [e=neutral]I light them. I don't ask. @la43
> BGM Home STOP FADE=1
> WAIT 1
Wes: [e=sad]I should have asked. @la44
> SCREEN FADEIN TIME=0.6
> WAIT 0.4
> CLEAR all 0
> BACKGROUND commonroom
> UILAYER Lamps HIDE TIME=0
> UILAYER Fire TIME=0
> BGM Home FADE=2
> SCREEN FADEOUT TIME=0.8
> ACTOR Nik POS=Right EXPRESSION=smile
Nik: This soup was left over. It is still hot. @la45
It fills the bowl exactly, and there is a spoon beside it. @la46
> MOVE Nik right-1.4 0.8
> MOVE Nik Right 0.8
Niklas puts three chairs at the fire. There are two of you. @la47
> WAIT 0.6
You reach for the third. @la48
> BGM Home STOP FADE=0.6
> ACTOR Nik POS=closeup EXPRESSION=neutral
Nik: [e=neutral]That one is taken. @la49
> CLEAR all 0.3
> BGM LowWater FADE=3 FADEOUT=1
> SFX Drop
Nobody sits in it. The seat is wet. @la50
You hang your letter over the back of it, to dry. @la66
> WAIT 1.5
> BACKGROUND answer crossfade 0.8
When you pick it up again, it has one more line: "Have you eaten?" @la67
* Write: "Yes. Soup." @la68
    set $SAVE_Supper = "soup"
* Write: "Yes. Have you?" @la69
    set $SAVE_Supper = "asked"
> SAVE_VARIABLES
> CAMERA Zoom=122% TARGET_OFFSET=0,-1 TIME=3
Your ink dries at once. There is no answer. @la70
> WAIT 1
