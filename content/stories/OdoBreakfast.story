== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND refectory in 0.5
> SFX Fire LOOP IN=1.5 OUT=1
set $SAVE_Midnight = "list"
> SAVE_VARIABLES
> ACTOR Odo POS=Left EXPRESSION=laugh
> ACTOR Yan POS=Right EXPRESSION=closed
> OBJECT Columns POSITION=-0.2,-6.2,0 LOCAL_SCALE=1.8,1.8,1
Odo: Sign here! Whoever heard twelve, on the left! Thirteen, on the right! @ob00
The right column goes on overleaf. The left one has a single name. @ob01
Yan: [e=angry]I heard none. I was asleep, until somebody asked. @ob02
Odo: A third column! I need a third column! @ob03
