module.exports = {
%% for model in models
  <%model.name%>: require('./<%model.file%>'),
%% end
};

