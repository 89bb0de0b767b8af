== Start
> BACKGROUND academy in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Ost POS=Center EXPRESSION=laugh
> OBJECT ClosedUmbrella POSITION=-2.2,-6.2,0 LOCAL_SCALE=2.2,2.2,1
Ost: [e=laugh]Good evening, door! Good evening, you! Is this your umbrella? @ost01
* No. @ost02
    Ost: [e=surprised]That's what it said, too! You two agree on so much! @ost03
* Whose is it? @ost04
    Ost: [e=think]It won't tell me. It only opens for music. @ost05
Ost: [e=neutral]I've brought home forty-four this month. Forty-four! This one came back three times. @ost06
Ost: [e=think]I asked at every house. Then I asked at every house politely. @ost07
Ost: [e=surprised]Wait. It hangs on my hook. It drips on my floor. It waits when I'm late. @ost08
Ost: [e=shy]Oh. @ost09
Ost: [e=laugh]Forty-five! Every umbrella home! Good night, door! @ost10
