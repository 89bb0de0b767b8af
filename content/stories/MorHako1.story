== Start
> SFX Open
> BACKGROUND library in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Mor POS=Center EXPRESSION=closed
Mor: [e=closed]Boo. @mor01
Mor: [e=neutral]You see right through me, of course. No? Not even a little? At the edges? @mor02
* At the edges. @mor03
    Mor: [e=smile]Thank you. The edges are new. @mor04
* You have a cold. @mor05
    Mor: [e=sad]Everybody says so. It is a very old cold. @mor06
Mor: [e=think]I have taught the history of the night for years. Nobody asks how it ends. @mor07
Mor: [e=neutral]It ends with breakfast. I find that suspicious. @mor08
Mor: [e=surprised]A ghost would not be hungry. And yet, every morning, toast. @mor09
Mor: [e=smile]I shall go on investigating. Would you pass the jam? Atchoo. @mor10
