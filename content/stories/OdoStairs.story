== Start
> BGM Wind FADE=2 FADEOUT=1 VOLUME=0.8
> BACKGROUND belfry in 0.5
set $SAVE_Midnight = "witness"
> SAVE_VARIABLES
> ACTOR Odo POS=center0.9 EXPRESSION=laugh
Odo: Two hundred and six steps! You took all of them! @os00
> OBJECT LanternInHand POSITION=-3.4,-6.3,0 LOCAL_SCALE=4,4,1 FADE_IN=0.3
You hold the lantern. He holds the rope. @os01
> SFX Bell
> BACKGROUND bellleft crossfade 0.15
> WAIT 0.7
> BACKGROUND bellright crossfade 0.3
> WAIT 0.7
> BACKGROUND belfry crossfade 0.4
Odo: [e=laugh]That was one! For practice! How many did you hear? @os02
> WAIT 1.5
Two. The second one came from below. @os03
Odo: [e=smile]An echo! Echoes don't count! At midnight you'll hear twelve! @os04
