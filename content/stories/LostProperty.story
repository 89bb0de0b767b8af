== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND harbour in 1
> UILAYER Shore
> ACTOR Ost POS=Left EXPRESSION=laugh
Seventeen steps stand dry. Below them lies everything that was ever lost here. @lp01
Spectacles, spoons, a tuba. All of it is rinsed, and sorted by house. @lp02
Ost: A hundred and six umbrellas! And every one of them home by supper! @lp03
He shakes hands with the first. @lp04
> ACTOR Jsn POS=Right EXPRESSION=worried
Jsn: Sixty-two shoes. All for the right foot. @lp05
Jsn: One left shoe. That's all I want. Here, hold these. @lp06
He empties his pockets into your hands: a fork, a bell, a crab. The crab is used to it. @lp07
Ost: [e=smile]You two carry the small things round! I have introductions to make! @lp08
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
-> Round
== Round
> BACKGROUND canal
> UILAYER Shore HIDE TIME=0
> UILAYER Canal TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Tho POS=Center EXPRESSION=smug
For Thorne there is a letter. It is sealed, stamped, and eleven years old. @lp09
Tho: That's an apology. I never posted it. I was right, you see. @lp10
> WAIT 0.8
She turns it over twice. Then she walks to the letter box and posts it. @lp11
Tho: [e=neutral]Don't smile. It was a perfectly good stamp. @lp12
> CLEAR all 0.3
> ACTOR Duk POS=Center EXPRESSION=smug
For Duke there is nothing. @lp13
Duk: In eleven generations, my family has not lost a thing. @lp14
Duk: [e=surprised]Those spoons, however, are ancestral. @lp15
The spoons say "Canteen". @lp16
> CLEAR all 0.3
> ACTOR Nor POS=Center EXPRESSION=neutral
For Norbert there is a purse. His name is on it. @lp17
Nor: [e=worried]Not mine. @lp18
You hold it a little higher. @lp19
Nor: [e=closed]Then it is still lost. I have entered it as lost. Good evening. @lp20
It is the first thing you have seen him not count. @lp21
> CLEAR all 0.3
Under the bridge, twelve umbrellas have settled in. They had hoped not to be found. @lp22
> SFX Strike
> SCREEN SHAKE Small TIME=0.5
> SFX Close
They close, one after the other, and let themselves be carried. @lp23
> SCREEN FADEIN TIME=0.5
> TEXT Hide 6
> WAIT 0.3
> CLEAR all 0
-> Weathercock
== Weathercock
> BACKGROUND harbour
> UILAYER Canal HIDE TIME=0
> UILAYER Moonrise TIME=0
> SCREEN FADEOUT TIME=0.6
> ACTOR Lau POS=Left EXPRESSION=surprised
Lau: Careful! You are standing in my music room. @lp24
Far out, a weathercock stands in the lake. There is a little roof under it. @lp25
Lau: [e=smile]My roof. In the air, like other people's. @lp26
Lau: I must know how high it is. Row out with me. By moonrise there may be a balcony. @lp27
> ACTOR Jsn POS=Right EXPRESSION=worried
Jsn: And all this? It has to be indoors by dark. If the water comes back, it's lost again. @lp28
* Measure the castle with Laurent @lp29
    set $SAVE_Castle = "laurent"
    > CLEAR Jsn
    Lau: Eleven feet. I have owned it all my life, and never touched it. @lp30
    > WAIT 1
    He puts his hand on the weathercock, and leaves it there for a while. @lp31
* Carry things in with Jason @lp32
    set $SAVE_Castle = "jason"
    > CLEAR Lau
    Jsn: [e=neutral]Two hundred and four things, and you dropped none. @lp33
    > WAIT 1
    He gives you the crab to keep. You understand that this is a lot. @lp34
> CLEAR all 0.3
> ACTOR Vic POS=Center EXPRESSION=smug
Vic: Lake floor! Four lots left! With a view of the water, shortly! @lp35
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
> BGM Rain FADE=3 FADEOUT=1
> UILAYER Moonrise HIDE TIME=0
> UILAYER Umbrella TIME=0
> RAIN LIGHT
> SCREEN FADEOUT TIME=0.8
> ACTOR Ost POS=Center EXPRESSION=smile
It gets dark. One umbrella is left on the shore. @lp36
Ost: The last one! And who do you belong to? @lp37
Your initials are on the handle, almost. Somebody was still learning to write. @lp38
You never had an umbrella. @lp39
Ost: [e=laugh]You do now! Congratulations! Everybody has got back every single... @lp40
> WAIT 1
Ost: [e=worried]Rinsed. Sorted. Nothing kept. @lp41
> WAIT 1.2
Ost: [e=sad]People do this before they move out. @lp42
> WAIT 1
