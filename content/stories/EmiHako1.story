== Start
> SFX Open
> BACKGROUND commonroom in 0.5
> SFX Fire LOOP IN=1.5 OUT=1
> ACTOR Emi POS=Center EXPRESSION=smile
Emi: [e=smile]Have you eaten? Wait. Left pocket. No. Other left. @emi01
> OBJECT Cheese AS=Bun POSITION=-3.6,-5.7,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.2
> OBJECT Plum AS=Bun POSITION=-1.5,-5.7,0 LOCAL_SCALE=1.7,1.7,1 FADE_IN=0.5
> OBJECT LetterInHand POSITION=2.6,-5.9,0 LOCAL_SCALE=1.3,1.3,1 FADE_IN=0.8
Emi: [e=neutral]That's a cheese bun. That's a plum bun. That's a letter. Sorry, letter. @emi02
* The cheese bun. @emi03
    Emi: [e=laugh]Good. It was hoping. @emi04
* Who wrote to you? @emi05
    Emi: [e=shy]My mother. It says: eat something. She knows where I work. @emi06
> OBJECT Cheese FADE_OUT=0.3
> OBJECT Plum FADE_OUT=0.3
> OBJECT LetterInHand FADE_OUT=0.3
Emi: [e=think]I bake one bun too many every night. I counted wrong the first time. @emi07
Emi: [e=neutral]But somebody came in from the rain that night, and there it was. @emi08
Emi: [e=smile]So now I count wrong on purpose. @emi09
> OBJECT Bun POSITION=-1.8,-5.7,0 LOCAL_SCALE=2.6,2.6,1 FADE_IN=0.3
Emi: [e=laugh]Here. This one's tonight's. It's still warm. It must be yours. @emi10
