== Start
> BACKGROUND academy in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Wes POS=Center EXPRESSION=smile
Wes: [e=neutral]Three hundred and eight. This lamp goes out at the same minute every night. @wes01
Wes: [e=think]I changed the wick. Then the oil. Then the lamp. @wes02
> MOVE Wes center-1.3 0.6
> ACTOR Eclipse AS=@SmallCatEclipse POS=center2.9@1.2 POS_Y=2.2 FADE_IN=0.4
Wes: [e=neutral]So tonight I sat down and watched. It's Eclipse. She comes, looks at me, and puts a paw on it. @wes03
* Tell her off. @wes04
    Wes: [e=worried]I did. She listened to all of it. Then the paw again. @wes05
* Leave it dark. @wes06
    Wes: [e=surprised]I thought of that. It's the only dark corner on this side. @wes07
Wes: [e=think]And she sleeps here afterwards. Every night. For an hour. @wes08
Wes: [e=smile]So I light it an hour later now. It's no trouble. It's on the way. @wes09
