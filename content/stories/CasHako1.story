== Start
> SFX Open
> BACKGROUND commonroom in 0.5
> SFX Fire LOOP IN=1.5 OUT=1
> ACTOR Cas POS=Center EXPRESSION=neutral
Cas: [e=neutral]...Hello. I was here first. It's all right. @cas01
Cas: [e=neutral]Somebody sat on me at four. They apologised to the cushion. @cas02
* That is rude. @cas03
    Cas: [e=shy]It was a nice apology. I kept it. @cas04
* Does it happen often? @cas05
    Cas: [e=think]Less since I hold a cat. People see cats. @cas06
Cas: [e=neutral]When nobody sees you, you hear how people are. Mostly they're kind. @cas07
Cas: [e=shy]They say good things about somebody, and then the person comes in, and they stop. @cas08
Cas: [e=neutral]So I write it down and put the note under the door. @cas09
Cas: [e=smile]Yours is a long one. I'm still writing. @cas10
