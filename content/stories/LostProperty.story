== Start
> BGM Lake FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND steps17 in 0.8
> UILAYER Shore
> CAMERA Zoom=130% TARGET_OFFSET=-1,-2 TIME=5 WAIT=false
Below the seventeen dry steps lies everything that was ever lost here. @lp01
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0
> BACKGROUND shore
> PAN -3 TIME=0
> SCREEN FADEOUT TIME=0.6
> PAN 0.2 TIME=6 EASE=InOutSine WAIT=false
Spectacles, spoons, a tuba, all of it rinsed and sorted by house. @lp02
> BGM Home FADE=2 FADEOUT=1
> PAN 0 TIME=0.8 EASE=InOutSine
> ACTOR Ost POS=left-8 EXPRESSION=laugh
> MOVE Ost Left 0.7 OutSine
> OBJECT ClosedUmbrella POSITION=0.4,-6.6,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.2
> OBJECT Umbrella2 AS=ClosedUmbrella POSITION=2,-6.6,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.4
> OBJECT Umbrella3 AS=ClosedUmbrella POSITION=3.6,-6.6,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.6
Ost: A hundred and six umbrellas! And every one of them home by supper! @lp03
He shakes hands with the first. @lp04
> OBJECT ClosedUmbrella FADE_OUT=0.3
> OBJECT Umbrella2 FADE_OUT=0.3
> OBJECT Umbrella3 FADE_OUT=0.3
> CLEAR all 0.3
> PAN 2 TIME=3 EASE=InOutSine WAIT=false
> SFX Step
> WAIT 0.6
> SFX Step
> WAIT 0.6
> SFX Step
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> BACKGROUND shore Alignment=0.55
> SFX Lake LOOP IN=1.5 OUT=1 VOLUME=0.8
> PAN 0 TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Jsn POS=right EXPRESSION=worried
Jsn: Right, right, right. Thirty-one shoes. All for the right foot. @lp05
Jsn: One left shoe. That's all I want. Here, hold these. @lp06
> SFX Coin
> OBJECT Fork POSITION=-3.9,-5.9,0 LOCAL_SCALE=1.5,1.5,1 FADE_IN=0.2
> WAIT 0.4
> SFX Bell VOLUME=0.3
> OBJECT SmallBell POSITION=-2.4,-5.9,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.2
> WAIT 0.6
> SFX Tap
> OBJECT Crab POSITION=-0.5,-5.9,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.2
He empties his pockets into your hands: a fork, a bell, a crab. The crab is used to it. @lp07
> OBJECT Fork FADE_OUT=0.3
> OBJECT SmallBell FADE_OUT=0.3
> OBJECT Crab FADE_OUT=0.3
> ACTOR Ost POS=Left EXPRESSION=smile
Ost: [e=smile]You two carry the small things round! I have introductions to make! @lp08
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
> PAN 0 TIME=0
-> Round
== Round
> BACKGROUND canallow
> UILAYER Shore HIDE TIME=0
> UILAYER Canal TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Tho POS=Center EXPRESSION=smug
> OBJECT SealedLetter POSITION=-3.4,-5.9,0 LOCAL_SCALE=1.6,1.6,1 FADE_IN=0.3
For Thorne there is a letter that has been sealed and stamped for nine years. @lp09
Tho: That's an apology. I never posted it. I was right, you see. @lp10
> BGM Home STOP FADE=1
> OBJECT SealedLetter FADE_OUT=0.3
> MOVE Tho right1 0.8
> MOVE Tho center 0.8
> MOVE Tho right9 1.4 WAIT=false
> SFX Flap
She walks to the letter box, turns back halfway, turns again, and posts it. @lp11
> BGM Home FADE=2
> ACTOR Tho POS=Center EXPRESSION=neutral
Tho: [e=neutral]Don't smile. It was a perfectly good stamp. @lp12
> CLEAR all 0.3
> ACTOR Duk POS=Center EXPRESSION=smug
For Duke there is nothing. @lp13
Duk: In fourteen generations, my family has not lost a thing. @lp14
> SFX Coin
> OBJECT Spoon POSITION=-3.9,-5.9,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.2
> OBJECT Spoon2 AS=Spoon POSITION=-3.1,-5.9,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.3
> OBJECT Spoon3 AS=Spoon POSITION=-2.3,-5.9,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.4
Duk: [e=surprised]Those spoons, however, are ancestral. @lp15
The spoons say “Canteen”. @lp16
> OBJECT Spoon FADE_OUT=0.3
> OBJECT Spoon2 FADE_OUT=0.3
> OBJECT Spoon3 FADE_OUT=0.3
> CLEAR all 0.3
> ACTOR Nor POS=right EXPRESSION=closed
> OBJECT Purse POSITION=-2.6,-5.9,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.4
Norbert is counting the railings of the bridge when you bring him a purse with his name on it. @lp17
Nor: [e=closed]Not mine. @lp18
> OBJECT Purse POSITION=-1.6,-3.2,0
You hold it a little higher. @lp19
> ACTOR Nor ANIMATION=shake
Nor: [e=closed]Then it is still lost. I have entered it as lost. Good evening. @lp20
It is the first thing you have seen him not count. @lp21
> OBJECT Purse FADE_OUT=0.3
> MOVE Nor right9 1.8 WAIT=false
> SFX Coin
As he walks off, one of his shoes clinks. @lp58
> CLEAR all 0.3
> BACKGROUND underbridge crossfade 0.5
> CAMERA Zoom=170% TARGET_OFFSET=-2.2,5.6 TIME=1
> CAMERA TARGET_OFFSET=2.2,5.2 TIME=3 WAIT=false
Twelve umbrellas are hiding under the bridge, because they have heard that everybody is being sent home. @lp22
> SFX Strike
> BACKGROUND underbridgeopen crossfade 0.15
> SCREEN SHAKE Big TIME=0.5
> CAMERA Dutch=5 TIME=0.4
> SFX Slash
> SCREEN SHAKE Small TIME=0.5
> CAMERA Zoom=100% TARGET_OFFSET=0,0 Dutch=0 TIME=0.6
> WAIT 0.5
> SFX Close
> BACKGROUND underbridge crossfade 0.8
They close, one after the other, and let themselves be carried. @lp23
> SCREEN FADEIN TIME=0.5
> WAIT 0.5
> CLEAR all 0
-> Weathercock
== Weathercock
> BACKGROUND shore Alignment=1
> UILAYER Canal HIDE TIME=0
> UILAYER Moonrise TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Lau POS=Left EXPRESSION=surprised
Lau: You are standing in my music room. On your left was the piano, and left of the piano, for six hundred years, was a view. @lp24
> CLEAR all 0.2
> BACKGROUND weathercock crossfade 0.8
Far out in the lake stands a weathercock, on a little piece of roof. @lp25
> BACKGROUND shore crossfade 0.5 Alignment=1
> ACTOR Lau POS=Left EXPRESSION=smile
Lau: [e=smile]My roof. In the air, like other people's. @lp26
Lau: I must know how high it is. Row out with me. By moonrise there may be a balcony. @lp27
> ACTOR Jsn POS=Right EXPRESSION=worried
Jsn: And all this? It has to be indoors by dark. If the water comes back, it's lost again. @lp28
* Measure the castle with Laurent @lp29
    set $SAVE_Castle = "laurent"
    > CLEAR all 0.3
    > SFX Oars
    > BACKGROUND weathercock crossfade 0.8
    Lau (off): Seven feet. I have owned it all my life, and never touched it. @lp30
    > WAIT 0.6
    > BACKGROUND weathercockheld crossfade 0.6
    He puts his hand on the weathercock, and leaves it there for a while. @lp31
    > SFX Creak
    > BACKGROUND weathercockturned crossfade 0.4
    Under his hand it turns. @lp53
    > BACKGROUND shore crossfade 0.5 Alignment=1
* Carry things in with Jason @lp32
    set $SAVE_Castle = "jason"
    > CLEAR Lau
    > MOVE Jsn left-9 1
    > ACTOR Jsn POS=right9
    > MOVE Jsn left-9 1
    > ACTOR Jsn POS=right9
    > MOVE Jsn Right 0.8 OutSine
    Jsn: [e=neutral]Two hundred and four things, and you dropped none. @lp33
    > WAIT 1
    > OBJECT Crab POSITION=-1.4,-5.9,0 LOCAL_SCALE=1.4,1.4,1 FADE_IN=0.2
    He gives you the crab to keep. You understand that this is a lot. @lp34
> SAVE_VARIABLES
> OBJECT Crab FADE_OUT=0.3
> CLEAR all 0.3
> ACTOR Vic POS=Center EXPRESSION=smug
Vic: Lake floor! Four lots left! With a view of the water, shortly! @lp35
> SCREEN FADEIN TIME=0.6
> WAIT 0.6
> CLEAR all 0
-> Umbrella
== Umbrella
> SFX Lake STOP OUT=1
> BGM Lake FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND harbour17
> UILAYER Moonrise HIDE TIME=0
> UILAYER Umbrella TIME=0
> SCREEN FADEOUT TIME=0.8
> OBJECT ClosedUmbrella POSITION=3,-6.5,0 LOCAL_SCALE=1.9,1.9,1 FADE_IN=0.2
It gets dark. One umbrella is left on the shore. @lp36
> ACTOR Ost POS=left-8 EXPRESSION=smile
> MOVE Ost Center 1.6 InOutSine
Ost: The last one! And who do you belong to? @lp37
> CLEAR all 0.2
> OBJECT ClosedUmbrella FADE_OUT=0.6
> BACKGROUND handle crossfade 0.6
> CAMERA Zoom=130% TARGET_OFFSET=0,-2.2 TIME=3 WAIT=false
Your initials are on the handle, almost. Somebody was still learning to write. @lp38
if $SAVE_Companion == "Lin"
    Lin (off): Crooked. @lp54
else if $SAVE_Companion == "Qui"
    Qui (off): “The heir had come for it,” I would have written, but look how carefully that second letter has been corrected. @lp55
else if $SAVE_Companion == "Cas"
    Cas (off): Somebody took a long time. @lp56
else
    Wes (off): Two letters. I can hold the light nearer. @lp57
You never had an umbrella. @lp39
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5 WAIT=false
> BACKGROUND harbour17 crossfade 0.5
> ACTOR Ost POS=Center EXPRESSION=laugh
Ost: [e=laugh]You do now! Congratulations! Everybody has got back every single... @lp40
> BGM Rain FADE=1 FADEOUT=1 VOLUME=0.8
> RAIN LIGHT
> WAIT 2
Ost: [e=worried]Rinsed. Sorted. Nothing kept. @lp41
> WAIT 1.2
> ACTOR Ost POS=closeup
Ost: [e=sad]People do this before they move out. @lp42
> CLEAR all 0.4
> RAIN
> SFX Open
> BACKGROUND underumbrella crossfade 0.5
> CAMERA Zoom=112% TARGET_OFFSET=0,0 TIME=5 WAIT=false
> WAIT 3
