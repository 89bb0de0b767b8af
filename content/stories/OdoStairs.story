== Start
> BGM Wind FADE=2 FADEOUT=1
> BACKGROUND belfry in 0.5
set $SAVE_Midnight = "witness"
> SAVE_VARIABLES
> ACTOR Odo POS=Center EXPRESSION=laugh
Odo: Two hundred and six steps! You took all of them! @os00
You hold the lantern. He holds the rope. @os01
> SFX Bell
> BACKGROUND bellleft crossfade 0.15
> WAIT 0.7
> BACKGROUND bellright crossfade 0.3
> WAIT 0.7
> BACKGROUND belfry crossfade 0.4
Odo: [e=surprised]That was one! For practice! Did you hear the other? @os02
> WAIT 1.5
You did. It came from below. @os03
Odo: [e=smile]I turn my right ear to it every night. It never answers loudly. @os04
