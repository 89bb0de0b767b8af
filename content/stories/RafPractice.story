== Start
> BACKGROUND corridor in 0.3
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Raf POS=Center EXPRESSION=neutral
Raf: Attempt one! @rp00
> WAIT 0.8
Raf: [e=surprised]Oh! All of you! Here! With a cake that I have never seen! @rp01
> WAIT 1
Raf: [e=worried]Was that before or after the door opens? @rp02
Somebody off the picture applauds. It is Jasper, and he is dying. @rp03
Raf: [e=laugh]Again! With more door! @rp04
