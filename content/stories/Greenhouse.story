== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND potqueue in 1
> UILAYER Glass
> CAMERA Zoom=190% TARGET_OFFSET=2.4,-4.6 TIME=1
> CAMERA Zoom=125% TARGET_OFFSET=-1,-2.3 TIME=1.6 WAIT=false
The pots are queueing at the door, by height. @gh01
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.8
> ACTOR Fin POS=right9 EXPRESSION=worried
> MOVE Fin Right 1 OutSine
Fin: [e=smile]The fern says good evening. The fern is a little concerned about... it's using another word. @gh02
> ACTOR Fin ANIMATION=sigh
Fin: [e=worried]They want to leave before the water does. I told them that we have a watering can. @gh03
> CLEAR all 0.2
> ACTOR @SmallmonRootling POS=left-9@1.3 POS_Y=1
> ACTOR SecondRoot AS=@SmallmonRootling POS=left-12@1.4 POS_Y=0.6
> MOVE @SmallmonRootling center0.4@1.3 0.7 WAIT=false
> MOVE SecondRoot center-2.6@1.4 0.7
> SFX Creak
Behind you the rootlings push, because everybody else does. @gh04
* Open the door for them @gh39
    > SFX Open
    > MOVE SecondRoot left-0.9@1.4 1.2 WAIT=false
    > MOVE @SmallmonRootling left1.3@1.3 1.2
    They get as far as the doormat, where it turns out that nobody had thought any further. @gh40
* Ask them where they are going @gh41
    > FLIP_X @SmallmonRootling true
    > WAIT 0.6
    > FLIP_X SecondRoot true
    The pushing stops. One after the other, they look at the fern. @gh42
> BGM Home STOP FADE=1
> CLEAR all 0
> BACKGROUND greenhouse crossfade 0.5
> SFX Pipes LOOP IN=1.5 OUT=1
> ACTOR Fin POS=Center EXPRESSION=closed
After listening to the fern for a long time, Finley gives up being polite. @gh07
> WAIT 1
> ACTOR Fin POS=closeup
Fin: [e=sad]They say twenty-six steps. They say the water is leaving, and nobody has asked it why. @gh08
Fin: [e=sad]That was all. I left nothing out. @gh09
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CLEAR all 0
-> Stove
== Stove
> BGM LowWater FADE=2
> BACKGROUND greenhouse
> CAMERA Zoom=190% TARGET_OFFSET=-1.5,-5
> OBJECT Print1 AS=Print POSITION=-1.6,-7.4,0
> OBJECT Print2 AS=Print POSITION=-0.3,-6.6,0 LOCAL_SCALE=0.8,0.8,1
> OBJECT Print3 AS=Print POSITION=0.9,-6,0 LOCAL_SCALE=0.65,0.65,1
> OBJECT Soup POSITION=-0.1,-5.5,0 LOCAL_SCALE=0.75,0.75,1
> OBJECT Print4 AS=Print POSITION=0.6,-4.9,0 LOCAL_SCALE=0.5,0.5,1
> UILAYER Glass HIDE TIME=0
> UILAYER Stove TIME=0
> SCREEN FADEOUT TIME=0.8
> CAMERA Zoom=190% TARGET_OFFSET=1.5,-5 TIME=3 WAIT=false
> SFX Drop
Wet footprints run between the pots, left, left, left, and once round Linden's soup. @gh10
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> ACTOR Lin POS=Right EXPRESSION=neutral
You ask who it was. @gh12
Lin: Hungry. @gh13
You ask since when. @gh14
> ACTOR Lin ANIMATION=nod
Lin: Always. @gh15
> CLEAR all 0.2
> OBJECT Print1 FADE_OUT=0.5
> OBJECT Print2 FADE_OUT=0.5
> OBJECT Print3 FADE_OUT=0.5
> OBJECT Print4 FADE_OUT=0.5
> OBJECT Soup FADE_OUT=0.5
> BACKGROUND rinsed crossfade 0.5
> CAMERA Zoom=150% TARGET_OFFSET=-1,5 TIME=0.5
> CAMERA TARGET_OFFSET=0.8,0 TIME=2
She points at a bowl that stands apart from the others. @gh16
> SFX Drop
> WAIT 1
Lin (off): Rinsed. @gh17
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND greenhouse crossfade 0.5
> ACTOR Lin POS=Right EXPRESSION=neutral
if $SAVE_Companion == "Qui"
    > ACTOR Qui POS=Left EXPRESSION=smile
    Qui: “Rinsed,” she says, and I would have made it three pages, and they would have been worse. @gh18
else if $SAVE_Companion == "Cas"
    > ACTOR Cas POS=Left EXPRESSION=neutral
    Cas: I thought that was my bowl. @gh19
else if $SAVE_Companion == "Wes"
    > ACTOR Wes POS=Left EXPRESSION=worried
    Wes: Four hundred and twelve bowls, and one. I could carry that one. @gh20
else
    > SFX Tap
    > OBJECT Spoon POSITION=-1.5,-6,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.3
    She puts a spoon into your hand. There is no way round the soup. @gh21
    > OBJECT Spoon FADE_OUT=0.3
Lin: Eat. They dry. @gh22
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CLEAR all 0
-> Prints
== Prints
> BGM LowWater STOP FADE=1
> SFX Pipes STOP OUT=1
> BACKGROUND corridor
> OBJECT Print1 AS=Print POSITION=-0.5,-8.6,0
> OBJECT Print2 AS=Print POSITION=0,-6.6,0 LOCAL_SCALE=1,1,1
> OBJECT Print3 AS=Print POSITION=-0.4,-4.9,0 LOCAL_SCALE=1,1,1
> CAMERA Zoom=220% TARGET_OFFSET=0,-6
> UILAYER Stove HIDE TIME=0
> UILAYER Prints TIME=0
> SCREEN FADEOUT TIME=0.8
> SFX Step
> CAMERA Zoom=220% TARGET_OFFSET=0,-2 TIME=4 WAIT=false
The prints lead through the house, drying behind you as you follow. @gh23
> SFX Step
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=1
> ACTOR Ash POS=left-8 EXPRESSION=neutral
> SFX Step
> OBJECT Print2 POSITION=-1.2,-6.5,0
> OBJECT Print3 POSITION=-0.7,-5.2,0 LOCAL_SCALE=0.7,0.7,1
> MOVE Ash right0.2 1.6 InOutSine
Ash is already walking in them, barefoot. @gh24
Ash: Cold. It puts the whole foot down. People who are running away don't. @gh25
> SFX Step
> MOVE Ash right9 1.2
> CLEAR Ash 0
> OBJECT Print1 FADE_OUT=0.8
> OBJECT Print2 FADE_OUT=0.8
> OBJECT Print3 FADE_OUT=0.8
> BACKGROUND footprint crossfade 0.8
> CAMERA Zoom=118% TARGET_OFFSET=0,1.6 TIME=3 WAIT=false
At the green door there is half a footprint. The other half is inside. @gh26
> WAIT 1
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND greendoor crossfade 0.6
> OBJECT SoupInHand POSITION=0,-7,0 LOCAL_SCALE=2.8,2.8,1 FADE_IN=0.4
In one hand you are still holding a bowl of soup. @gh27
* Knock @gh28
    set $SAVE_Door = "knock"
    > OBJECT SoupInHand FADE_OUT=0.3
    > SFX Knock
    > WAIT 0.6
    > SFX Knock
    > CAMERA Zoom=170% TARGET_OFFSET=0,-3.4 TIME=3 WAIT=false
    It sounds as if somebody had knocked under water. @gh29
    > SFX Creak
    Somewhere behind the wall a chair is moved, a little closer. @gh30
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
* Leave soup @gh31
    set $SAVE_Door = "soup"
    > OBJECT SoupInHand FADE_OUT=0.2
    > OBJECT Soup POSITION=0.6,-5.9,0 LOCAL_SCALE=0.9,0.9,1 FADE_IN=0.2
    > SFX Tap
    Lin (off): Don't watch. @gh32
    > OBJECT Soup FADE_OUT=0.4
    > BACKGROUND goodwall crossfade 0.4
    > CAMERA Zoom=130% TARGET_OFFSET=0,1 TIME=3 WAIT=false
    You face the wall. It is a good wall. It has a nail. @gh33
    > SFX Creak
    > WAIT 2
    > CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.4 WAIT=false
    > BACKGROUND greendoor crossfade 0.4
    When you turn round, the bowl is gone. @gh34
> SAVE_VARIABLES
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
-> Hand
== Hand
> BACKGROUND greendoor
> SCREEN FADEOUT TIME=0.8
> ACTOR Ash POS=left0.4 EXPRESSION=think
When you pass again, Ash is still standing there. @gh35
> CLEAR all 0.3
> CAMERA Zoom=170% TARGET_OFFSET=0,-4 TIME=1.5
> SFX Tap
> OBJECT PaleHand POSITION=-0.8,-8.6,0 LOCAL_SCALE=2.8,2.8,1 FADE_IN=0.3
Ash lays a hand on the door, at the height of a knee. @gh36
Ash (off): It was this tall when it came. @gh38
> OBJECT PaleHand FADE_OUT=0.3
> CAMERA Zoom=170% TARGET_OFFSET=0,4.2 TIME=1.6
> SFX Tap
> OBJECT PaleHand POSITION=-0.8,-2.8,0 LOCAL_SCALE=3.8,3.8,1 FADE_IN=0.3
Then Ash reaches up, as far as an arm goes, and says nothing. @gh37
> TEXT Hide 6
> WAIT 2
