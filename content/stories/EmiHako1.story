== Start
> BACKGROUND commonroom in 0.5
> ACTOR Emi POS=Center EXPRESSION=smile
Emi: [e=smile]Have you eaten? Wait. Left pocket. No. Other left. @emi01
Emi: [e=neutral]That's a cheese bun. That's a plum bun. That's a letter. Sorry, letter. @emi02
* The cheese bun. @emi03
    Emi: [e=laugh]Good. It was hoping. @emi04
* Who wrote to you? @emi05
    Emi: [e=shy]My mother. It says: eat something. She knows where I work. @emi06
Emi: [e=think]I bake one bun too many every night. I counted wrong the first time. @emi07
Emi: [e=neutral]But somebody came in from the rain that night, and there it was. @emi08
Emi: [e=smile]So now I count wrong on purpose. @emi09
Emi: [e=laugh]Here. This one's tonight's. It's still warm. It must be yours. @emi10
