using Nightlore.Studio;

IMaker[] makers =
[
    new PeopleMaker(),
];

return Commands.Run(args, makers);
