== Start
> SFX Open
> BACKGROUND commonroom in 0.5
> SFX Fire LOOP IN=1.5 OUT=1
> ACTOR Tob POS=Center EXPRESSION=smile
Tob: [e=smile]Sit. You're worried, with a little hunger on top. I can smell it from the door. @tob01
Tob: [e=neutral]Tin nineteen, then. It takes four minutes. Don't cheer up before it's ready. @tob02
Tob: [e=think]There's one tin I never open. Number sixty-two. @tob03
* What is in it? @tob04
    Tob: [e=neutral]Nothing yet. That's why it's locked. @tob05
* For which mood? @tob06
    Tob: [e=think]For one I haven't met. I'd like to be ready. @tob07
Tob: [e=closed]My teacher left it to me with the others. He said I'd know. @tob08
Tob: [e=surprised]Ah. You've stopped worrying. That was three minutes and a half. @tob09
Tob: [e=laugh]Drink it anyway. It also works for having company. @tob10
