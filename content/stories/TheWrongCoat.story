== Start
if $SAVE_Companion == ""
    set $SAVE_Companion = "Wes"
declare $CallAnswered = false
declare $Threads = 0
declare $Shoe = 0
declare $Bowls = 0
declare $Umbrella = 0
> BGM Rules FADE=2 FADEOUT=1
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
The Wrong Coat @wc00
> AUTOLINE 3.5
> BACKGROUND cloakroom in 0.8
> TEXT STYLE=default
Twelve past three. The hall is cold, and the Suit of Armour is in a helpful mood. @wc01
> ACTOR @FSmonSuitOfArmour POS=Center
> SFX Flap
> OBJECT Coat POSITION=-2.2,-7.4,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.2
It holds out a coat, and you are in it before you can say thank you. @wc02
> OBJECT Coat FADE_OUT=0.3
> CLEAR all 0.3
> CAMERA Zoom=230% TARGET_OFFSET=0,-5 TIME=1.2
> SFX Drop
> WAIT 0.8
The coat drips. @wc03
> BGM Rules STOP
> SFX Ring
> WAIT 1
It also rings. @wc04
It is not your phone, nor, on closer inspection, your coat. @wc05
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.6
> CALLSCREEN INCOMING PORTRAIT=CharPerAcademy NAME=@Monsters/CharPerName RINGTONE=Ring
if $CallAnswered
    set $SAVE_Call = "answered"
    > WAIT 0.8
    Per (off): Good evening. I struck out a name that I could not read. The number beside it I could read. So I ring it every night. @wc06
    > WAIT 2
    Per (off): I had prepared a speech. It is about neatness. I should like to leave it out. @wc07
    > WAIT 1
    Per (off): I am sorry. @wc08
    > WAIT 1.5
    You give your name. @wc09
    Per (off): Oh. Then kindly put the phone back into the pocket. The apology, too. @wc10
    > CALLSCREEN CLOSE
else
    set $SAVE_Call = "declined"
    > CALLSCREEN CLOSE
    > WAIT 1.2
    Silence. Then, two floors up, a door flies open. @wc11
    > SFX Creak
    > ACTOR Per POS=Left EXPRESSION=surprised
    Per: Somebody declined! Since spring it has only rung! @wc12
    > MOVE Per Right 1.2 InOutSine
    Per: Somebody is there! @wc13
    He has the register under his arm and one shoe on. Rule 3 allows it. @wc14
    > CLEAR all 0.3
    > BACKGROUND greendoor crossfade 0.8
    > SFX Page
    > OBJECT Letter POSITION=0.2,-5.9,0 LOCAL_SCALE=0.8,0.8,1 FADE_IN=0.3
    He writes a letter, folds it twice, and pushes it under the green door. @wc15
    > OBJECT Letter FADE_OUT=0.6
> SAVE_VARIABLES
-> Phone
== Phone
> BGM SecondChair FADE=2 FADEOUT=1
> BACKGROUND staircase crossfade 0.6
> OBJECT Phone POSITION=0,-5.4,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.3
The phone has no lock, only one open page. @wc16
> OBJECT Phone FADE_OUT=0.3
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Center EXPRESSION=neutral
    Lin: Private. @wc17
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Center EXPRESSION=worried
    Qui: “It is private,” said the only honest person on the stairs, and held the lantern a little nearer. @wc18
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Center EXPRESSION=neutral
    Cas: It isn't ours. It's lonely, though. @wc19
else
    > ACTOR Wes POS=Center EXPRESSION=worried
    Wes: Somebody will come looking for it. I would. @wc20
You would like to know whose it is. @wc21
> CLEAR all 0.3
> LAMPHIVE TheLanding
Somebody without a name has answered under three threads. @wc22
-> Threads
== Threads
* (if $Shoe == 0) “Lost: one left shoe” @wc23
    set $Shoe = 1
    > LAMPHIVE GO=Shoe
    Whoever takes a single shoe must need it. @wc24
* (if $Bowls == 0) “Who rinses the bowls?” @wc25
    set $Bowls = 1
    > LAMPHIVE GO=Bowls
    Linden has liked it. She has liked nothing else this year. @wc26
* (if $Umbrella == 0) “Found: one umbrella” @wc27
    set $Umbrella = 1
    > LAMPHIVE GO=Umbrella
    You know that handle by its initials, which are almost yours. @wc28
> LAMPHIVE GO=return
set $Threads = $Threads + 1
if $Threads < 3
    -> Threads
-> Draft
== Draft
> BGM SecondChair STOP
> LAMPHIVE GO=Draft
Below waits a draft, begun on the day your paper boat arrived. @wc29
> WAIT 1.5
You begin to type. @wc30
> LAMPHIVE HIDE
> SCREEN FADEIN COLOR=black TIME=0.3
> WAIT 0.5
The phone goes dark. @wc31
> WAIT 1
-> Report
== Report
> BACKGROUND harbour33dawn
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> SCREEN FADEOUT TIME=1
> SFX Lake STOP OUT=1
> BGM Lake FADE=2 FADEOUT=1 VOLUME=0.8
> ACTOR Dre POS=Center EXPRESSION=angry
Dre: Missing: thirty-one left shoes, one sandwich. Found: one wet coat, with a person in it. @wc32
Dre: [e=neutral]Suspect: you. Auditor: also you. You were very strict last time. @wc33
> CASE_REPORT UI/ReportShoes Signatures=Dre Cas
> CASE_REPORT Hide
> SFX Drop
Your sleeve drips on it. @wc34
Dre: [e=worried]Damp. As stated under “rank”. Correct. @wc35
> CLEAR all 0.4
> BACKGROUND cloakroomwet crossfade 1
> CAMERA Zoom=150% TARGET_OFFSET=0,-1.5 TIME=2 WAIT=false
> SFX Flap
You hang the coat on its hook again, the lowest one. @wc36
> WAIT 1.5
> BACKGROUND cloakroomdusk crossfade 1.5
At dusk it is gone, and yours hangs there, brushed. @wc37
