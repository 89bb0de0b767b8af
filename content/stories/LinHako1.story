== Start
> SFX Open
> BACKGROUND greenhouse in 0.5
> SFX Pipes LOOP IN=1.5 OUT=1
> ACTOR Lin POS=Center EXPRESSION=neutral
Lin: [e=neutral]Taste. @lin01
* What is in it? @lin02
    Lin: [e=neutral]A spoon. Take it out first. @lin03
* (Taste it.) @lin04
    Lin: [e=smile]Good. You didn't ask. You get the big bowl. @lin05
Lin: [e=neutral]Needs something. It always needs something on Sundays. @lin06
Lin: [e=think]Gran: nine bowls. Me: two hundred. Same pot. @lin07
Lin: [e=surprised]Never empty. I don't look in. It's shy. @lin08
Lin: [e=neutral]Ah. Salt? No. Company. That's what it needs on Sundays. @lin09
Lin: [e=smile]Sit. Eat. There. Now it's right. @lin10
