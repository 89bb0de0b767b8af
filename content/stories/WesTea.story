== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND staircase in 0.5
> ACTOR Wes POS=Center EXPRESSION=smile
Wes: You came, FirstName. Mind the fifth stair, it moves up when one is tired. @wt00
> OBJECT Cups POSITION=0.6,-5.5,0 LOCAL_SCALE=2.8,2.8,1 FADE_IN=0.3
He has two cups, and looks for the one without a number. @wt01
> WAIT 0.6
Wes: [e=neutral]There is none without a number. I painted them all. I got carried away. @wt02
> SFX Page
> OBJECT Cups FADE_OUT=0.3
> OBJECT CupInHand POSITION=0,-6.2,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.3
On yours stands 412. The paint is still wet. @wt03
* Drink slowly @wt04
    set $SAVE_Cup = "slow"
    Wes: [e=smile]Good. It isn't late, if nobody looks at the clock. @wt05
* Ask who had the cup before @wt06
    set $SAVE_Cup = "asked"
    Wes: [e=sad]It hung there. It was always clean. I should have asked, too. @wt07
> SAVE_VARIABLES
> OBJECT CupInHand FADE_OUT=0.3
You drink your tea on the stairs. Above you a lamp is put out, very gently. @wt08
