== Start
: OnComplete SHOW_NAME_INPUT
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> TEXT STYLE=Title
> AUTOLINE 1.5 CONTINUE=true
Nothing to Report @p2a
> AUTOLINE 3.5
> BACKGROUND steps9
> TEXT STYLE=default
> TEXT Hide 0
> UILAYER Quay
You step out onto stone. Nine steps lead up out of the water. @la19
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbour crossfade 0.5
> ACTOR Dre POS=left-8 EXPRESSION=angry
> MOVE Dre Left 0.5 OutSine
Dre: Halt! I was having a night with nothing to report. @p2b
Dre: [e=neutral]Who goes there, and have you... @p2c
> SFX Bell
> SCREEN SHAKE Small
Above the roofs a bell strikes midnight. It takes thirteen strokes. Nobody looks up. @la20
Dre: ...eaten? @p2d
> ACTOR Nik POS=Right EXPRESSION=neutral
Nik: She asks everyone. @la22
* “A student. And no.” @la23
    Dre: [e=worried]No supper, and no excuse. That is a confession. @la24
    Nik: [e=smile]She means: take the sandwich. It is the good one. @la25
* Offer her half your sandwich @la26
    Dre: [e=surprised]Is that a bribe? @la27
    Nik: [e=smile]It is half a sandwich, Drexel. @la28
    Dre: [e=shy]Then I am half bribed. Sit down. Eat the rest. @la29
Dre: [e=neutral]Now. Who invited you? @la30
> SFX Drop
> OBJECT OfferedLetter POSITION=0,-7.2,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.3
You hold out the letter. It drips on the top step. @la31
> OBJECT OfferedLetter FADE_OUT=0.25
> ACTOR Dre POS=closeup EXPRESSION=worried
Dre: [e=worried]No name. I know every hand on this island. This is none of them. @la32
> ACTOR Dre POS=Left
Nik: Read out the end. @la33
> WAIT 0.6
Dre: [e=surprised]“Come in, it is late.” @la34
Nik: That is rule one. @la35
Dre: [e=neutral]Nobody sent for you, then. By rule one. Come in. @la36
> CLEAR Nik 0.3
if $SAVE_Companion == "Lin"
    > ACTOR Lin POS=Right EXPRESSION=neutral
    Lin: Good bread. @p2k
else if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Right EXPRESSION=smile
    Qui: “Come in,” said the guard, and she meant it, and nobody who reads that will believe me. @p2l
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Right EXPRESSION=neutral
    Cas: She counted you. Not me. @p2m
else
    > ACTOR Wes POS=Right EXPRESSION=smile
    Wes: One more is in. I'll go and see to your lamp. @p2n
> CLEAR Right 0.3
> SFX Ink
> OBJECT WatchBook POS=Left OFFSET_POSITION=0.1,2.4,0 LOCAL_SCALE=2.1,2.1,1 FADE_IN=0.3
> BGM RulesStill FADE=3 FADEOUT=1
Drexel opens a thick book, writes, and reads it out. @p2e
Dre: [e=closed]“Midnight. Nothing to report. One sandwich missing.” @p2f
> WAIT 0.6
She turns the page. @p2g
Dre: [e=neutral]Name. @p2h
> SHOW_NAME_INPUT
> SFX Ink
Dre: [e=neutral]“FirstName, to friends. Arrived at midnight, on purpose.” @p2i
Dre: [e=smile]There. Now you are somebody. Go in, it is late. @p2j
