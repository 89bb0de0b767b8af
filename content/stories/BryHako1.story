== Start
> SFX Open
> BACKGROUND corridor in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Bry POS=Center EXPRESSION=neutral
> OBJECT Camera POSITION=0.2,-8.1,0 LOCAL_SCALE=2.6,2.6,1
Bry: [e=neutral]Quiet, please. The exposure is eleven minutes. We are in minute nine. @bry01
Bry: [e=think]A ghost is defined as whoever does not show. So far, all my pictures are a success. @bry02
Bry: [e=worried]Only there is a chair in picture 212. There is no chair in this corridor. @bry03
* Somebody was tired. @bry04
    Bry: [e=surprised]...Eleven minutes is long. I never offered anybody a seat. @bry05
* Who sat on it? @bry06
    Bry: [e=think]Nobody visible. But the cushion is pressed in. @bry07
> OBJECT First AS=Chair POSITION=-3.6,-6.6,0 LOCAL_SCALE=1.8,1.8,1 FADE_IN=0.3
> OBJECT Second AS=Chair POSITION=3.6,-6.6,0 LOCAL_SCALE=1.8,1.8,1 FADE_IN=0.6
Bry: [e=neutral]Tonight I brought two. One for them, and one so that they needn't sit alone. @bry08
Bry: [e=smile]Minute eleven. Thank you. Both of you. @bry09
Bry: [e=think]You blinked. They didn't. I shall sign it anyway. @bry10
