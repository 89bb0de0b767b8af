== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND harbour in 1
> UILAYER Lighthouse
The lighthouse stands on a rock and looks at everyone who passes. @rl01
> ACTOR Col POS=Left EXPRESSION=smug
Col: Twice round it. I have measured the way. It is longer than it is. @rl02
> ACTOR Odo POS=Right EXPRESSION=surprised
Odo: What? @rl03
Odoric turns his right ear to Colby. @rl04
Odo: [e=laugh]Longer! Good! I told the bell I'd be late! It took that badly! @rl05
High up, a shutter opens. A note comes down on a string. @rl06
It says: "Why?" @rl07
Col: [e=think]In all these years it has never asked anything. @rl08
* "Because it is Saturday." @rl09
    The string goes up. The light turns twice, thinking. @rl10
    Odo: [e=surprised]It's looking for a calendar! @rl11
* "Because we are winning." @rl12
    The string goes up. The light looks at the five boats in front of you. @rl13
    Col: [e=shy]It can count. @rl14
> CLEAR Col 0.3
> ACTOR Jsn POS=Left EXPRESSION=sad
Jason comes up beside the boat, with a shoe. @rl15
Jsn: Right foot. Again. @rl16
Odo: [e=smile]You're swimming! That isn't a boat! @rl17
Jsn: [e=neutral]I'm the anchor. I came loose. @rl18
Another note comes down: "Once more, then. I will hold the light still." @rl19
> WAIT 1
And for one round, it does. @rl20
