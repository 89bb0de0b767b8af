== Start
> BGM SecondChair FADE=2 FADEOUT=1
> BACKGROUND harbour36 in 1
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> CAMERA Zoom=180% TARGET_OFFSET=-2.4,-3 TIME=1
> CAMERA TARGET_OFFSET=2.4,-2.6 TIME=4 WAIT=false
Thirty-six steps. The boats sit in the mud, and try to look as if they had meant to. @bs01
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> SFX Lake STOP OUT=1
> BACKGROUND library crossfade 0.6
> UILAYER Hinges
> ACTOR Nik POS=Right EXPRESSION=worried
> ACTOR Nik ANIMATION=tremble
Wesley has promised Drexel that you will be back by supper. You ask Niklas about the green door. @bs02
> WAIT 0.6
> CLEAR all 0.3
> SFX Tap
> OBJECT Key POSITION=-2.6,-4.6,0 FADE_IN=0
> CAMERA Zoom=190% TARGET_OFFSET=-2.5,-3 TIME=0.8
He lays a key on the table before he turns to the shelf. @bs03
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Nik POS=Right EXPRESSION=closed
> OBJECT HingeBook POS=Right OFFSET_POSITION=0.1,2.7,0 LOCAL_SCALE=2.1,2.1,1 FADE_IN=0.2
Nik: I am going to read this book about hinges, and I expect that it will take me until morning, whatever I may happen to hear. @bs04
> SFX Page
He is holding it upside down. @bs05
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> OBJECT Key DESTROY
> OBJECT HingeBook DESTROY
> CLEAR all 0
-> Guard
== Guard
> BACKGROUND greendoor
> UILAYER Hinges HIDE TIME=0
> UILAYER Hall TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR @FSmonSuitOfArmour POS=Center
> SFX Creak
The Suit of Armour stands before the green door, and would rather that nobody used it. @bs06
> SFX Step
> MOVE @FSmonSuitOfArmour left 0.6
> WAIT 0.3
> SFX Step
> MOVE @FSmonSuitOfArmour right 0.8
> WAIT 0.3
> SFX Step
> MOVE @FSmonSuitOfArmour left 0.8
You step aside, and so does it, always to the same side. @bs42
> MOVE @FSmonSuitOfArmour Center 0.5
> CLEAR @FSmonSuitOfArmour 0.2
> ACTOR @FSmonSuitOfArmourCoats1 POS=Center
Then it sees the key, is very sorry, and takes your coat. @bs07
> MOVE @FSmonSuitOfArmourCoats1 right9 1.2
> CLEAR all 0
if $SAVE_Companion == "Lin"
    Lin (off): Knock first. @bs08
else if $SAVE_Companion == "Qui"
    Qui (off): “I went in alone,” you will tell people, and I shall be one step behind you, making it true. @bs09
else if $SAVE_Companion == "Cas"
    Cas (off): I know that door. @bs10
else
    Wes (off): You go in. I'll be here when you come out. @bs11
> BGM SecondChair STOP FADE=1
> SFX Open
> CAMERA Zoom=200% TARGET_OFFSET=0,-1 TIME=1.4
> SCREEN FADEIN TIME=0.8
> WAIT 0.8
-> Behind
== Behind
> BACKGROUND sealedroom
> SFX Pipes LOOP IN=1.5 OUT=1
> CAMERA Zoom=125% TARGET_OFFSET=0,0
> UILAYER Hall HIDE TIME=0
> UILAYER Behind TIME=0
> SCREEN FADEOUT TIME=1.4
> SFX Drop
Four steps by five. One desk. Colby's map was right. @bs12
> WAIT 0.6
> SFX Drop
> CAMERA Zoom=300% TARGET_OFFSET=-3.7,-2.6 TIME=1.5
Thirty-one shoes, all left, in four rows. They have been polished. @bs13
> CAMERA Zoom=320% TARGET_OFFSET=-3.2,1.8 TIME=1.2
On the wall hangs rule 3: “Nobody climbs stairs without at least one shoe.” @bs14
> SFX Drop
> CAMERA Zoom=320% TARGET_OFFSET=-0.4,-2.4 TIME=1.4
A chessboard. It is Hector's game, seen from the other side. @bs15
> CAMERA Zoom=320% TARGET_OFFSET=3.2,1.8 TIME=1.4
> TEXT STYLE=Letter
Receipt, 1871<br>Come in, it is late.<br>Paid: one penny.<br>Agnes @bs16
> TEXT STYLE=default
Below it somebody has copied her line, and “November 1902” from her last note, again and again, until the hand was almost hers. @bs44
> CAMERA TARGET_OFFSET=3.7,0.2 TIME=1
Beside it hangs the notice that was once on the door, in Percival's hand: “Neither seen nor paid for. Sealed until the new term.” @bs17
> SFX Drop
> WAIT 1.5
if $SAVE_Door == "soup"
    > CAMERA Zoom=320% TARGET_OFFSET=2.45,-2.4 TIME=2
    A bowl. You know it. It is rinsed. @bs18
else if $SAVE_Door == "knock"
    > CAMERA Zoom=200% TARGET_OFFSET=0,-6 TIME=2
    Wet marks on the floor show where a chair was moved, a little closer to your knock. @bs19
if $SAVE_Agnes == "write"
    > OBJECT Letter POSITION=1.5,-2.05,0 LOCAL_SCALE=0.45,0.45,1 FADE_IN=0
    > CAMERA Zoom=320% TARGET_OFFSET=1.6,-2.8 TIME=2
    Beside the bowl stands your letter to Agnes, with a reply: “She can't answer. I read it to her.” @bs20
else if $SAVE_Agnes == "rule"
    > OBJECT Strokes POSITION=4.3,-1.3,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0
    > CAMERA Zoom=300% TARGET_OFFSET=3.7,-1.2 TIME=2
    > SFX Drop
    Strokes on the wall, one for each dry step. Thirty-six. The last is wet. @bs21
if $SAVE_Call == "answered"
    > OBJECT Phone POSITION=0.75,-1.98,0 LOCAL_SCALE=0.5,0.5,1 FADE_IN=0
    > CAMERA Zoom=320% TARGET_OFFSET=0.8,-2.6 TIME=1.4
    On the desk lies a phone, and a wet note: “Thank you for ringing.” @bs22
else if $SAVE_Call == "declined"
    > OBJECT Receipt POSITION=0.75,-2.05,0 LOCAL_SCALE=0.45,0.45,1 FADE_IN=0
    > CAMERA Zoom=320% TARGET_OFFSET=0.8,-2.6 TIME=1.4
    On the desk lies Percival's letter. It has been opened, and folded again along his folds. @bs23
> OBJECT Letter FADE_OUT=0.8
> OBJECT Strokes FADE_OUT=0.8
> OBJECT Phone FADE_OUT=0.8
> OBJECT Receipt FADE_OUT=0.8
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> SFX Pipes STOP OUT=1
> BACKGROUND paperboat crossfade 0.8
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> WAIT 0.8
> SFX Page
> BACKGROUND answer crossfade 0.8
And your paper boat. You unfold it. Below your own line, in blue, stands an answer. @bs24
> CAMERA Zoom=112% TARGET_OFFSET=0,-0.6 TIME=2 WAIT=false
if $SAVE_Boat == "awake"
    “Is anyone awake?” “I am.” @bs25
else if $SAVE_Boat == "where"
    “Where does this go?” “Here.” @bs26
else
    “A bed, please.” “Have mine.” @bs27
> WAIT 1
> SCREEN FADEIN TIME=0.8
> WAIT 0.8
-> Chair
== Chair
> SFX Lake STOP OUT=1
> BACKGROUND sealedroom
> SFX Pipes LOOP IN=1.5 OUT=1
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> SCREEN FADEOUT TIME=0.8
> SFX Knock
> SCREEN SHAKE Small TIME=0.4
Somebody tries the wall. @bs28
> WAIT 1
> SFX Open
> ACTOR Mor POS=left-9 EXPRESSION=neutral
> MOVE Mor Left 2 InOutSine
Then he takes the door. @bs29
> ACTOR Nik POS=right9 EXPRESSION=worried
> MOVE Nik Right 1 OutSine
Nik: I was only looking for the second volume, and I cannot help seeing that the tide must have brought all this. @bs30
> ACTOR Mor ANIMATION=shake
Mor: It is a lake. Lakes have no tides. I have said so in every lecture for three hundred years, and people write it down. @bs31
> CLEAR all 0.6
> SFX Drop
> WAIT 0.8
> CAMERA Zoom=230% TARGET_OFFSET=2.4,-1 TIME=1.4
> OBJECT LanternInHand POSITION=2.4,-3.5,0 LOCAL_SCALE=2.4,2.4,1 FADE_IN=0.3
There are two chairs at the desk. Your lantern finds the second. @bs32
> OBJECT LanternInHand FADE_OUT=0.4
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Cas POS=Center COLOR_MULTIPLY=#30405c EXPRESSION=neutral FADE_IN=1
> WAIT 1
> ACTOR Cas COLOR_MULTIPLY=CLEAR
Cas: Four hundred and twelve sat beside me. @bs33
> WAIT 1
Cas: The lake. @bs34
> WAIT 1
> SFX Tap
> CLEAR all 0.3
> BACKGROUND key crossfade 0.5
> CAMERA Zoom=150% TARGET_OFFSET=0,-3.9 TIME=0.5 WAIT=false
The key says 412, like your bed. “There is a bed free,” the lake had written. It had only the one. @bs35
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND sealedroom crossfade 0.5
> ACTOR Cas POS=Center EXPRESSION=neutral
* Tell everyone @bs36
    set $SAVE_Pupil = "all"
    > ACTOR Mor POS=left-0.5@0.9 EXPRESSION=smile
    Mor: [e=smile]I shall announce it. People listen to me for the first half hour. @bs37
    > CLEAR Mor 0.3
* Tell Percival first @bs38
    set $SAVE_Pupil = "percival"
    > ACTOR Nik POS=right0.5@0.9 EXPRESSION=sad
    Nik: [e=sad]There is light under his door, there has been since spring, and I have never liked to ask what it was waiting for. @bs39
    > CLEAR Nik 0.3
> SAVE_VARIABLES
> CLEAR all 0.5
You ask Casper why he never said so. @bs40
> CAMERA Zoom=200% TARGET_OFFSET=1.1,-1.2 TIME=4 WAIT=false
> WAIT 2
Cas (off): I did. @bs41
> SFX Drop
> WAIT 1.5
Cas (off): I was absent. @bs43
> WAIT 1
-> Kept
== Kept
> BACKGROUND sealedroom
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1.2
> ACTOR Nik POS=right2 EXPRESSION=worried
> ACTOR Nik ANIMATION[Gaze]=right
Niklas has got as far as the door, with his keys in his hand. @bs45
> ACTOR Cas POS=left EXPRESSION=neutral
Cas: Niklas heard me. @bs46
> WAIT 0.6
Nik: I think that I left the library open, so if you will both excuse me, I had better go and see to it. @bs47
Cas: You said it was the tide. Just now. @bs48
> WAIT 0.8
Nik: Yes. @bs49
Cas: But I'd told you. @bs50
> ACTOR Nik ANIMATION[Gaze]=left
> MOVE Nik right 1.2 InOutSine
Nik: [e=sad]In spring, on the stairs. You said that the lake had been crossed out, and that it would have to go. @bs51
Cas: You said, “Good night, Casper.” @bs52
> SFX Drop
> WAIT 1.5
Nik: I did not know what else to say. @bs53
Cas: I'd told everybody by then. You were the first to turn round. @bs54
Nik: [e=closed]I remember. I had a chair under each arm. @bs55
Cas: I went to bed. I thought, now somebody knows. @bs56
Cas: So I stopped telling people. I thought you would. @bs57
> WAIT 0.8
Nik: [e=surprised]I did not know that you were relying on me. @bs58
Cas: [e=angry]Who else was there? @bs59
> WAIT 1.5
Cas: [e=neutral]Why didn't you tell them? @bs60
> CLEAR all 0.5
> SFX Pipes STOP OUT=1
> BGM LowWater FADE=4 FADEOUT=2
> UILAYER Behind HIDE TIME=0.3
> BACKGROUND fireside crossfade 1
> SFX Fire LOOP IN=1.5 OUT=1
> OBJECT WetChair POSITION=1.1,-5.5,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.8
Nik (off): Every night, when you were all in bed, it came down to the fire. I put out a chair for it, and more wood. @bs61
Cas (off): Did you talk? @bs62
Nik (off): No. @bs63
Cas (off): Not once? @bs64
Nik (off): I thought that was why it came. Nobody there asked it anything. @bs65
> WAIT 1
> SFX Fire STOP OUT=1
> OBJECT WetChair FADE_OUT=0.8
> BACKGROUND sealedroom crossfade 0.8
> UILAYER Behind TIME=0.5
> SFX Pipes LOOP IN=1.5 OUT=1
> ACTOR Cas POS=left EXPRESSION=neutral
> ACTOR Nik POS=right EXPRESSION=worried
Nik: If I had told them, the whole school would have stood round that chair the next night. It would have got up and gone. @bs66
Cas: It's going now. @bs67
Nik: [e=sad]Yes. @bs68
Cas: [e=sad]It thinks nobody minds. @bs69
> WAIT 0.8
Nik: I mind. @bs70
Cas: It doesn't know that. @bs71
> SFX Drop
> WAIT 2
Cas: [e=neutral]And when they said it was FirstName? @bs72
> WAIT 0.6
> ACTOR Nik POS=closeup EXPRESSION=sad
Nik: I stood outside the watch house that night. I had the key, and I knew what I wanted to say. @bs73
> WAIT 0.6
Nik: [e=closed]Then I heard that you had something to eat, and I went on with my round. @bs74
> WAIT 1
> ACTOR Nik POS=right
Cas: Why do you do that? @bs75
> WAIT 1.5
Nik: [e=neutral]My father went away when I was seven. Nobody told me. @bs76
> CLEAR all 0.5
> CAMERA Zoom=230% TARGET_OFFSET=-0.3,-1 TIME=6 WAIT=false
Nik (off): His chair stayed at the table. If a visitor reached for it, my mother said: “That one is taken.” @bs77
> WAIT 1.5
Nik (off): I asked her once where he was. She got up and went out into the yard, and stood there until it was dark. @bs78
Nik (off): I did not ask again. @bs79
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Cas POS=left EXPRESSION=sad
> ACTOR Nik POS=right EXPRESSION=neutral
Cas: Who told you, then? @bs80
Nik: A woman in a shop. She wanted to know how he liked it by the sea. @bs81
> BGM LowWater STOP FADE=1
> WAIT 1
Cas: Your mother should have told you. @bs82
> WAIT 0.6
Nik: Yes. @bs83
> SFX Drop
> WAIT 1.2
> ACTOR Nik EXPRESSION=sad
> WAIT 1.5
Cas: I could have asked you. I saw you every night. @bs84
Nik: You were angry with me. @bs85
Cas: [e=neutral]No. @bs86
> WAIT 1
Cas: [e=sad]Yes. @bs87
> WAIT 1
Nobody says anything for a while. Then they both look at you. @bs88
* “I would have told them.” @bs89
    set $SAVE_Niklas = "tell"
    Nik: [e=think]I could still tell them that I knew. @bs90
    Cas: [e=neutral]In front of everybody. @bs91
    Nik: [e=worried]I have never done that. @bs92
    Cas: I'll stand next to you. @bs93
* “I would have kept quiet, too.” @bs94
    set $SAVE_Niklas = "ask"
    Nik: [e=sad]Thank you. It was alone all the same. @bs95
    Cas: [e=neutral]You could still ask it something. @bs96
    Nik: [e=worried]I would not know what. @bs97
    Cas: It hasn't gone yet. @bs98
> SAVE_VARIABLES
> WAIT 1
Cas: [e=think]It asked me once who puts the wood on. I wrote your name down for it. @bs99
> WAIT 1
Nik: [e=surprised]Then that will be on the shore, with everything else that it gave back. @bs100
Cas: [e=neutral]I looked. @bs101
> WAIT 0.8
> CLEAR all 0.6
> CAMERA Zoom=200% TARGET_OFFSET=1.1,-1.2 TIME=5 WAIT=false
> WAIT 1.5
Cas (off): It kept that. @bs102
> SFX Drop
> TEXT Hide 6
> WAIT 2.5
